/*
 * Gives the names of the social providers and the settings with which their sign-ins are opened.
 * The client ids and the web host come from the build settings, and are read once, when the module
 * loads.
 */
import { Platform } from 'react-native';
import { buildSettings } from '../buildSettings';

export const FACEBOOK = 'facebook';
export const GOOGLE = 'google';
/**
 * Spelled without the hyphen of `LoginMethod.LINKED_IN`, so the one can't be used where the other
 * is expected.
 */
export const LINKEDIN = 'linkedin';
export const TWITTER = 'twitter';
export const INSTAGRAM = 'instagram';
export const APPLE = 'apple';

export const FACEBOOK_DEFAULT_SCOPES = ['public_profile', 'email'];
export const GOOGLE_DEFAULT_SCOPES = ['profile', 'email'];
export const LINKEDIN_DEFAULT_SCOPES = ['r_liteprofile', 'r_emailaddress'];

/**
 * Every platform but Android gets the iOS client id.
 */
export const GOOGLE_CONFIGURATION = {
  clientID:
    Platform.OS === 'android' ? buildSettings.GOOGLE_ANDROID_CLIENT_ID : buildSettings.GOOGLE_IOS_CLIENT_ID,
  serverClientID: buildSettings.GOOGLE_SERVER_CLIENT_ID,
  scopes: GOOGLE_DEFAULT_SCOPES,
};

export const LINKEDIN_CONFIGURATION = {
  clientID: buildSettings.LINKEDIN_CLIENT_ID,
  scopes: LINKEDIN_DEFAULT_SCOPES,
  redirectUri: `${buildSettings.WEB_APP_HOST}/linkedin/callback`,
};

/** Apple wants it on the iPhone, and it works nowhere else. */
export const isAppleOffered = (): boolean => Platform.OS === 'ios' && buildSettings.APPLE_SIGN_IN;
