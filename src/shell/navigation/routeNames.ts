import type { RouteName } from '../../start/routes';

/** The places of the main bar's tabs. */
export const MAIN_BAR_SCREEN_INDEX = {
  NOTIFICATIONS: 0,
  CSG: 1,
  CONVERSATIONS: 2,
  PEOPLE: 3,
  SETTINGS: 4,
} as const;

/** Where a signed-in user begins. */
export const FIRST_LOGGED_ROUTE_NAME = 'Conversations';

/**
 * Where a signed-out user may stay. `SignupEnterCompany` is not among them: whoever comes to it has just been
 * signed in.
 */
export const PRE_LOGIN_ROUTE_NAMES: readonly RouteName[] = [
  'Initial',
  'Login',
  'Signup',
  'SignupPhoneNumber',
  'SignupCountryList',
  'SignupEnterPIN',
  'SignupEnterEmail',
  'ResetPasswordEnterEmail',
  'ResetPasswordMethodSelection',
  'ResetPasswordEnterPIN',
  'ResetPasswordEmailSent',
  'ResetPasswordChooseNew',
  'SSO',
  'ConversationInvitation',
];

/** The signed-out screens that need nothing which was entered on another. */
export const FIRST_STEP_ROUTE_NAMES: readonly RouteName[] = [
  'Initial',
  'Login',
  'Signup',
  'ResetPasswordEnterEmail',
  'ConversationInvitation',
];

/** Where a signed-in user enters what is lost with the screen if it isn't saved there. */
export const FORM_ROUTE_NAMES: readonly RouteName[] = [
  'SignupEnterCompany',
  'EditPersonDetails',
  'VerifyPhoneNumber',
  'CreateConversation',
  'GroupDetails',
  'AddPeople',
  'InvitePeople',
  'AddFreeCredit',
  'ParticipantDetailsEdit',
  'ParticipantCompanyEdit',
  'LabelEdit',
  'CSGConversationsFilters',
  'SettingsChangePassword',
  'SMSSettings',
  'IncomingCallsSettings',
];
