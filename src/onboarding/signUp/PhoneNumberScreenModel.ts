/*
 * Keeps the typed number in the store and starts the sign-up with it. A submit runs
 * `createRegularSignup` inside `reportOutcome`, and opens the PIN screen in its register mode if
 * that succeeds. A failure is shown and leaves the form usable for another try.
 */
import { action } from 'mobx';
import { Keyboard } from 'react-native';
import { handleApiError } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { passesRules } from '../../app/passesRules';
import { observed } from '../../app/state/model';
import { MP_IN_PAGE_EVENT_PURPOSE, MP_IN_PAGE_EVENT_TYPE } from '../../app/usage/AnalyticsService';
import { reportOutcome } from '../../app/usage/reportOutcome';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { PinMode } from '../PinMode';
import { signupMessages } from './texts';

/** Takes the mobile number of somebody who signs up, and sends a PIN there. */
export class PhoneNumberScreenModel extends NavigatingScreenModel {
  @observed accessor phoneNumberValid: boolean;
  @observed accessor submitInProgress = false;

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    // The store may already hold a number, for instance from an earlier visit, and then the form
    // can be submitted at once.
    this.phoneNumberValid = isNumber(this.stores.notAuthorizedUserStore.phoneNumber);
  }

  onPhoneNumberChangeText = action((text: string): void => {
    if (this.submitInProgress) {
      // Race: the PIN is being sent to the present number.
      return;
    }
    this.stores.notAuthorizedUserStore.phoneNumber = text;
    this.phoneNumberValid = isNumber(text);
  });

  onCountryChange = (): void => {
    Keyboard.dismiss();
    this.navigation.navigate('SignupCountryList');
  };

  onSubmit = async (): Promise<void> => {
    if (!this.phoneNumberValid || this.submitInProgress) {
      return;
    }
    const { notAuthorizedUserStore } = this.stores;
    // Built before the wait, so that the report names the number as it stood at the submit.
    const request = {
      eventType: MP_IN_PAGE_EVENT_TYPE.VERIFICATION_PIN_REQUESTED,
      mobileNumber: notAuthorizedUserStore.phoneNumberWithCode,
      purpose: MP_IN_PAGE_EVENT_PURPOSE.SIGNUP,
    };
    this.submitInProgress = true;
    try {
      await reportOutcome(request, () => notAuthorizedUserStore.createRegularSignup());
      // The person may have left while the request ran, hence `navigateIfOnTop` and not
      // `navigate`.
      this.navigation.navigateIfOnTop('SignupEnterPIN', { pinMode: PinMode.REGISTER });
    } catch (error) {
      handleApiError({ error, message: intl.formatMessage(signupMessages.errorRegularSignup) });
    }
    this.submitInProgress = false;
  };
}

/**
 * Applies the `required` rule alone, so it tells whether something was entered, not whether it has
 * the form of a number.
 */
function isNumber(text: string | undefined): boolean {
  return passesRules(text, 'required');
}
