/*
 * Connects the PIN screen with the password reset: the store checks the PIN and sends new ones,
 * and a right PIN leads on to the choice of a password. It leaves reported undefined, so its
 * outcomes are not reported.
 */
import { passwordRecoveryMessages } from '../passwordRecovery/texts';
import { PinPurpose } from './PinPurpose';
import { pinMessages } from './texts';

/** Proves that an account is the person's own, who then may choose a new password. */
export class PasswordResetPin extends PinPurpose {
  override readonly title = pinMessages.resetTitle;
  override readonly subtitle = pinMessages.resetSubtitle;
  readonly verificationError = passwordRecoveryMessages.requestError;

  verify(pin: string): Promise<void> {
    return this.stores.notAuthorizedUserStore.verifyMobilePasswordReset(pin);
  }

  /**
   * Needs the method key that was selected before; the assertion only quiets the type checker and
   * does not test it.
   */
  requestPin(): Promise<void> {
    const { notAuthorizedUserStore } = this.stores;
    return notAuthorizedUserStore.sendResetPasswordLinkViaMobile(
      notAuthorizedUserStore.selectedResetMethodKey!,
    );
  }

  goOn(): void {
    this.navigation.navigateIfOnTop('ResetPasswordChooseNew');
  }
}
