export const ErrorCodes = {
  /** The `message` of a refused `login`. */
  AUTH: {
    WRONG_PASSWORD: 'WRONG_PASSWORD',
    USER_TEMPORARILY_BLOCKED: 'USER_TEMPORARILY_BLOCKED',
    USER_DOESNT_EXIST: 'USER_DOESNT_EXIST',
  },
} as const;
