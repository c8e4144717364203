/*
 * Runs the entry of a PIN: it keeps what is typed, checks the length, and leaves the rest to a
 * purpose chosen from the route's pinMode. The purpose verifies the PIN, requests another and
 * navigates on, while this model keeps the flags that the screen shows. Outcomes are reported for
 * purposes that have something to report.
 */
import { handleApiError, isUnanswered } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { observed } from '../../app/state/model';
import { MP_IN_PAGE_EVENT_TYPE } from '../../app/usage/AnalyticsService';
import { reportOutcome } from '../../app/usage/reportOutcome';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { PinMode } from '../PinMode';
import { OwnNumberPin } from './OwnNumberPin';
import { PasswordResetPin } from './PasswordResetPin';
import { PIN_LENGTH } from './PinCodeInput';
import type { PinPurpose } from './PinPurpose';
import { SignupPin } from './SignupPin';
import { pinMessages } from './texts';

/** Takes the PIN that was sent by SMS. */
export class PinVerificationScreenModel extends NavigatingScreenModel {
  readonly purpose: PinPurpose;

  @observed accessor pin = '';
  /** The PIN is too short, or was refused. */
  @observed accessor error = false;
  @observed accessor success = false;
  @observed accessor submitInProgress = false;
  @observed accessor sendAgainInProgress = false;

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    const { pinMode } = navigation.params;
    // A mode that is neither of these two, or none at all, means a sign-up.
    this.purpose =
      pinMode === PinMode.RESET_PASSWORD
        ? new PasswordResetPin(navigation)
        : pinMode === PinMode.VERIFY_NUMBER
          ? new OwnNumberPin(navigation)
          : new SignupPin(navigation);
  }

  /** The PIN that was sent for a number counts on this screen alone. */
  override get isUnfinished(): boolean {
    return this.navigation.routeName === 'VerifyPhoneNumber' && !this.success;
  }

  onChangePIN = (pin: string): void => {
    this.pin = pin;
    this.error = false;
  };

  onSubmit = async (): Promise<void> => {
    // A second submit during the request is dropped, so one PIN is not verified twice at once.
    if (this.submitInProgress) {
      return;
    }
    this.error = this.pin.length < PIN_LENGTH;
    if (this.error) {
      return;
    }
    // A completed sign-up takes its number along.
    const { reported } = this.purpose;
    const verify = () => this.purpose.verify(this.pin);
    this.submitInProgress = true;
    try {
      await (reported
        ? reportOutcome({ eventType: MP_IN_PAGE_EVENT_TYPE.PIN_VERIFICATION_RESULT, ...reported }, verify)
        : verify());
    } catch (error) {
      // Only an answer from the service marks the PIN as wrong. Without one, error stays false and
      // the purpose's message is left out, since it would blame the PIN.
      this.error = !isUnanswered(error);
      this.submitInProgress = false;
      const message = intl.formatMessage(this.purpose.verificationError);
      handleApiError({ error, ...(this.error && { message }) });
      return;
    }
    // This comes before goOn, so that isUnfinished is already false when the purpose navigates
    // away.
    this.success = true;
    this.submitInProgress = false;
    this.purpose.goOn();
  };

  /**
   * A failure ends here, after it has been handled, so the flag is reset in either case. The typed
   * PIN and its error stay as they are until the next change.
   */
  onSendAgainButtonClick = async (): Promise<void> => {
    this.sendAgainInProgress = true;
    try {
      await this.purpose.requestPin();
    } catch (error) {
      handleApiError({ error, message: intl.formatMessage(pinMessages.errorRequestPin) });
    }
    this.sendAgainInProgress = false;
  };
}
