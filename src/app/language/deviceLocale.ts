import { locale } from '../../platform/device/locale';

/** The device's locale identifier, such as "sv-SE" or "sv_SE". */
export function getDeviceLocale(): string | undefined {
  return locale.getIdentifier() ?? locale.getPreferredLanguages()[0];
}

/** The device's language, as two letters. */
export function getLanguageCode(): string | undefined {
  return locale.getIdentifier()?.slice(0, 2);
}
