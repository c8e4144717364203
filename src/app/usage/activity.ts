/** What somebody has done, as usage events name it. */
export const ACTIVITY = { SIGN_IN: 'login', SIGN_UP: 'signup' } as const;
