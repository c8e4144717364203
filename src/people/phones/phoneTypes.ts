export const phoneTypes = {
  REGULAR: 'regular',
  /** An IP phone. */
  SIP: 'sip',
} as const;
export type PhoneType = (typeof phoneTypes)[keyof typeof phoneTypes];
