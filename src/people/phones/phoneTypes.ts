export const phoneTypes = {
  REGULAR: 'regular',
  /** An IP phone. */
  SIP: 'sip',
} as const;
