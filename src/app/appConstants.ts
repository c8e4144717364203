import { Dimensions, Platform } from 'react-native';
import { buildSettings } from './buildSettings';
import { makeLocalId } from './localId';

export const LOAD_STATES = {
  NOT_LOADED: 'NOT_LOADED',
  LOADED: 'LOADED',
  LOADING: 'LOADING',
  LOADING_MORE: 'LOADING_MORE',
  ERROR: 'ERROR',
} as const;
export type LoadState = (typeof LOAD_STATES)[keyof typeof LOAD_STATES];

export const PRESENCE_STATUS = { AVAILABLE: 'available', AWAY: 'away', UNAVAILABLE: 'unavailable' } as const;
export type PresenceStatus = (typeof PRESENCE_STATUS)[keyof typeof PRESENCE_STATUS];

/** A search field takes what is typed for a phone number, or for a name. */
export const SEARCHING_MODE = { TEXT: 'TEXT', NUMERIC: 'NUMERIC' } as const;
export type SearchingMode = (typeof SEARCHING_MODE)[keyof typeof SEARCHING_MODE];

export const AVATAR_UPLOAD_STATUS = { PENDING: 'pending', LOADING: 'loading' } as const;
export type AvatarUploadStatus = (typeof AVATAR_UPLOAD_STATUS)[keyof typeof AVATAR_UPLOAD_STATUS];

export const PROFILE_UPLOAD_STATUS = { PENDING: 'pending', LOADING: 'loading' } as const;
export type ProfileUploadStatus = (typeof PROFILE_UPLOAD_STATUS)[keyof typeof PROFILE_UPLOAD_STATUS];

/** A message buffer that holds fewer messages is filled from the service. */
export const CONVERSATION_BUFFER_MIN_SIZE = 30;
export const CONVERSATION_EXPAND_MESSAGES_SIZE = 12;
export const CONVERSATIONS_DOWNLOAD_MAX_RETRIES = 3;
export const CONVERSATIONS_DOWNLOAD_RETRY_WAIT_MS = 5000;
export const NUM_OF_CONVERSATIONS_TO_REFRESH = 5;
export const SEARCH_REQUEST_DELAY = 750;
export const NOTIFICATION_VIBRATE_LENGTH_MS = 1000;

/** Ids, and chat addresses, of the conversation and the subtopic that the service doesn't know yet. */
export const NEW_CONVERSATION_ID = makeLocalId('NEW_CONVERSATION_HARDCORE_ID');
export const NEW_SUBTOPIC_ID = makeLocalId('NEW_SUBTOPIC_HARDCORE_ID');

/** The service may put it before the id of a customer-service group. */
export const CSG_ID_PREFIX = 'csg.';
export const DEFAULT_FILE_MESSAGE_BODY = 'FILE';
/** In place of an avatar id: the phone picture, which is never looked up. */
export const PHONE_AVATAR_SRC = 'PHONE_AVATAR_SRC';
export const AFFILIATE_CATEGORY = 'affiliate';

/** Keys of the device's text storage, beside the stores' documents. */
export const APP_LANGUAGE = 'APP_LANGUAGE';
export const DEVICE_ID_STORAGE_KEY = 'DEVICE_ID_STORAGE_KEY';
export const APP_LOADED_TIMESTAMP_STORAGE_KEY = 'APP_LOADED_TIMESTAMP_STORAGE_KEY';

export const WEB_APP_ACCOUNT_SETTINGS_RELATIVE_PATH = '/account-settings';
export const HELP_CENTER_URL = `${buildSettings.HELP_SITE_HOST}/apps`;
export const TERMS_AND_CONDITIONS_URL = `${buildSettings.WEB_SITE_HOST}/terms-conditions`;
export const KALVORA_REFERRALS = `${buildSettings.WEB_SITE_HOST}/referrals/`;
export const KALVORA_AFFILIATE = `${buildSettings.WEB_SITE_HOST}/affiliate/`;

const isIOS = Platform.OS === 'ios';

export const APPBAR_HEIGHT = isIOS ? 44 : 56;
export const STATUSBAR_HEIGHT = isIOS ? 20 : 0;
export const HEADER_HEIGHT = APPBAR_HEIGHT + STATUSBAR_HEIGHT;

/** Whether the screen has the tall shape whose status bar needs no space of its own. */
export const isIPhoneX = hasTallShape();

function hasTallShape(): boolean {
  const window = Dimensions.get('window');
  const { width, height } = window.width || window.height ? window : Dimensions.get('screen');
  const [short, long] = [Math.min(width, height), Math.max(width, height)];
  return (isIOS && short === 375 && long === 812) || (short === 414 && long === 896);
}
