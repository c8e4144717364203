import {
  icon_bell,
  icon_clock,
  icon_csg,
  icon_emoji,
  icon_info,
  icon_people,
  icon_phone,
  icon_settings,
} from '../../ui/images/icons';
import type { Picture } from '../../ui/images/Picture';

/** By the names that the service gives them. */
export const noticeIcons = new Map<string | null, Picture>([
  ['phone', icon_phone],
  ['warning', icon_bell],
  ['info', icon_info],
  ['customer service', icon_csg],
  ['settings', icon_settings],
  ['urgent', icon_clock],
  ['people', icon_people],
  ['smiley', icon_emoji],
]);
