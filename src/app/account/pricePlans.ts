/** Whatever is not free counts as paid for. */
export const PLAN = { FREE: 'regular', PREMIUM: 'premium' } as const;
