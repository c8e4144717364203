/** What a social provider's sign-in has returned. It is kept in memory only. */
export class ExternalToken {
  /** The user's id at the provider; Apple gives none. */
  readonly userId: string;
  readonly accessToken: string;

  constructor({ userId = '', accessToken = '' }: { userId?: string; accessToken?: string } = {}) {
    this.userId = userId;
    this.accessToken = accessToken;
  }
}
