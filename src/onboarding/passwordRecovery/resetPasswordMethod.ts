/** How a new password can be had. The service may know other ways, which are treated like e-mail. */
export const RESET_PASSWORD_METHOD = {
  /** By a link. */
  EMAIL: 'email',
  /** By a PIN in a text message. */
  MOBILE: 'mobile',
} as const;
