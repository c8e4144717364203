import type { LoginMethod } from '../session/LoginMethod';

/** Tells the product analytics what users do. So far there are none to tell. */
class Analytics {
  async setup(_isSignup: boolean, _loginMethod: LoginMethod): Promise<void> {}
}

export const AnalyticsService = new Analytics();
