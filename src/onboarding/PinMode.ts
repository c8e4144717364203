/** What the PIN that is asked for proves; parameter `pinMode` of the PIN screen's routes. */
export const PinMode = {
  /** The number of somebody who signs up. */
  REGISTER: 'REGISTER',
  /** That the account is theirs, for a new password. */
  RESET_PASSWORD: 'RESET_PASSWORD',
  /** One of the user's own numbers. */
  VERIFY_NUMBER: 'VERIFY_NUMBER',
} as const;
export type PinMode = (typeof PinMode)[keyof typeof PinMode];
