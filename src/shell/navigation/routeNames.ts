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
