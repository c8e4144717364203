/**
 * The roles of a user; `UserStore.isAdmin` compares with `ADMIN`.
 */
export const UserRole = { REGULAR: 'regular', ADMIN: 'admin' } as const;
export type UserRole = (typeof UserRole)[keyof typeof UserRole];
