/*
 * Binds the PIN step to the sign-up held in `notAuthorizedUserStore`: requests, checks and the
 * reported number go through that one store, so this class keeps no sign-up state of its own.
 */
import { LoginMethod } from '../../app/session/LoginMethod';
import { MP_IN_PAGE_EVENT_PURPOSE } from '../../app/usage/AnalyticsService';
import { finishSignup } from '../signUp/finishSignup';
import { signupMessages } from '../signUp/texts';
import { PinPurpose } from './PinPurpose';

/** Proves the mobile number of somebody who signs up, which completes the sign-up. */
export class SignupPin extends PinPurpose {
  readonly verificationError = signupMessages.errorRegularSignup;

  /**
   * Computed on each read, so a report carries the number the store holds at that moment.
   */
  override get reported() {
    const mobileNumber = this.stores.notAuthorizedUserStore.phoneNumberWithCode;
    return { purpose: MP_IN_PAGE_EVENT_PURPOSE.SIGNUP, mobileNumber };
  }

  verify(pin: string): Promise<void> {
    return this.stores.notAuthorizedUserStore.verifySignupAndLogin(pin);
  }

  requestPin(): Promise<void> {
    return this.stores.notAuthorizedUserStore.requestSignupPIN();
  }

  /**
   * Names the login method alone, as no provider account is involved here.
   */
  goOn(): void {
    finishSignup({ loginMethod: LoginMethod.CREDENTIALS });
  }
}
