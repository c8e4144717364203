/*
 * Makes the addresses of the store pages once, when the module is loaded.
 */
import { buildSettings } from '../../app/buildSettings';
import { getLanguageCode } from '../../app/language/deviceLocale';

const { GOOGLE_PLAY_HOST, GOOGLE_PLAY_ID, APP_STORE_HOST, APP_STORE_ID } = buildSettings;

/** The app's own pages in the phones' stores. */
export const GOOGLE_PLAY_STORE_LINK = `${GOOGLE_PLAY_HOST}/store/apps/details?id=${GOOGLE_PLAY_ID}`;
/**
 * An empty language code drops out, and leaves no double slash.
 */
export const APP_STORE_LINK = [APP_STORE_HOST, getLanguageCode(), `app/id${APP_STORE_ID}`]
  .filter(Boolean)
  .join('/');
