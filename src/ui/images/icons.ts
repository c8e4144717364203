/**
 * The app's icons, all of one family, under the names that screens use. Each is imported alone, so that the bundle has
 * only those that are used.
 */

export { default as icon_graph } from 'lucide-react-native/icons/activity';
export { default as icon_arrow } from 'lucide-react-native/icons/arrow-left';
export { default as arrow_up_right } from 'lucide-react-native/icons/arrow-up-right';
export { default as icon_block } from 'lucide-react-native/icons/ban';
export { default as icon_bell } from 'lucide-react-native/icons/bell';
export { default as icon_company } from 'lucide-react-native/icons/building-2';
export { default as icon_camera } from 'lucide-react-native/icons/camera';
export { default as icon_check } from 'lucide-react-native/icons/check';
export { default as icon_caret_down } from 'lucide-react-native/icons/chevron-down';
export { default as icon_caret } from 'lucide-react-native/icons/chevron-right';
export { default as icon_record } from 'lucide-react-native/icons/circle-dot';
export { default as icon_minus } from 'lucide-react-native/icons/circle-minus';
export { default as icon_plus } from 'lucide-react-native/icons/circle-plus';
export { default as icon_clock } from 'lucide-react-native/icons/clock';
export { default as icon_coffee } from 'lucide-react-native/icons/coffee';
export { default as icon_copy } from 'lucide-react-native/icons/copy';
export { default as icon_backspace } from 'lucide-react-native/icons/delete';
export { default as icon_elipses } from 'lucide-react-native/icons/ellipsis';
export { default as icon_document } from 'lucide-react-native/icons/file-text';
export { default as icon_folder } from 'lucide-react-native/icons/folder';
export { default as icon_emojiNegative } from 'lucide-react-native/icons/frown';
export { default as icon_dialpad } from 'lucide-react-native/icons/grip';
export { default as icon_csg } from 'lucide-react-native/icons/headset';
export { default as icon_images } from 'lucide-react-native/icons/images';
export { default as icon_info } from 'lucide-react-native/icons/info';
export { default as icon_grid } from 'lucide-react-native/icons/layout-grid';
export { default as icon_link } from 'lucide-react-native/icons/link';
export { default as icon_blue_mail } from 'lucide-react-native/icons/mail';
export { default as icon_location } from 'lucide-react-native/icons/map-pin';
export { default as icon_emojiNeutral } from 'lucide-react-native/icons/meh';
export { default as icon_conversation } from 'lucide-react-native/icons/message-circle';
export { default as icon_microphone, default as icon_record_voice } from 'lucide-react-native/icons/mic';
export { default as icon_mute } from 'lucide-react-native/icons/mic-off';
export { default as icon_resize } from 'lucide-react-native/icons/minimize-2';
export { default as icon_attachment } from 'lucide-react-native/icons/paperclip';
export { default as icon_pause } from 'lucide-react-native/icons/pause';
export { default as icon_edit } from 'lucide-react-native/icons/pencil';
export { default as icon_phone, default as icon_phone_large } from 'lucide-react-native/icons/phone';
export { default as icon_transfer } from 'lucide-react-native/icons/phone-forwarded';
export { default as icon_phone_hangup } from 'lucide-react-native/icons/phone-off';
export { default as icon_pin } from 'lucide-react-native/icons/pin';
export { default as icon_play } from 'lucide-react-native/icons/play';
export { default as icon_add } from 'lucide-react-native/icons/plus';
export { default as icon_refresh } from 'lucide-react-native/icons/rotate-cw';
export { default as icon_search } from 'lucide-react-native/icons/search';
export { default as icon_settings } from 'lucide-react-native/icons/settings';
export { default as icon_filter } from 'lucide-react-native/icons/sliders-horizontal';
export {
  default as icon_emoji,
  default as icon_emojiPositive,
} from 'lucide-react-native/icons/smile';
export { default as icon_auto } from 'lucide-react-native/icons/sparkles';
export { default as icon_note } from 'lucide-react-native/icons/sticky-note';
export { default as icon_label } from 'lucide-react-native/icons/tag';
export { default as icon_add_people } from 'lucide-react-native/icons/user-round-plus';
export { default as icon_people } from 'lucide-react-native/icons/users';
export { default as icon_video } from 'lucide-react-native/icons/video';
export { default as icon_voicemail } from 'lucide-react-native/icons/voicemail';
export { default as icon_speaker } from 'lucide-react-native/icons/volume-2';
export { default as icon_close, default as icon_close_small } from 'lucide-react-native/icons/x';
export { icon_progress, icon_progress_color, icon_progress_grey } from './progress';
export { image_robot } from './robot';
