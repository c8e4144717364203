/*
 * Collects and checks the person's details, then opens the step for the phone number. A submit
 * goes through three gates: the fields' rules, the question whether the e-mail address is already
 * in use, and the loading of the location data. The first two fill `error` for the popup, while
 * the third reports through `handleApiError`. The values stay in `notAuthorizedUserStore`, where
 * later steps find them.
 */
import { action } from 'mobx';
import { TERMS_AND_CONDITIONS_URL } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { observed } from '../../app/state/model';
import { openUrl } from '../../platform/links/openUrl';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import type { ValidationError } from '../../ui/inputs/ValidationPopup';
import { loadLocationData } from './loadLocationData';
import { SocialSignup } from './SocialSignup';
import { findFault, SIGNUP_FIELDS, type SignupField } from './signupFields';
import { signupMessages, validationRulesMessages } from './texts';

/** The first step of a new account: who the person is. `social` takes that from an account elsewhere. */
export class SignupScreenModel extends NavigatingScreenModel {
  readonly social: SocialSignup;

  /**
   * `validateField` builds the names of these four flags from the field's name, so a new sign-up
   * field needs a matching `...Valid` accessor here.
   */
  @observed accessor firstNameValid = true;
  @observed accessor lastNameValid = true;
  @observed accessor emailValid = true;
  @observed accessor passwordValid = true;
  @observed accessor error: ValidationError | undefined;
  @observed accessor submitInProgress = false;

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    this.social = new SocialSignup(navigation);
    const { guestUserInvitationParams: guest } = navigation.params;
    if (guest) {
      const { email, firstName, lastName } = guest;
      // An invitation overwrites what the store held for these three fields. The password is left
      // alone.
      Object.assign(this.stores.notAuthorizedUserStore, { email, firstName, lastName });
    }
  }

  protected override onShown(): void {
    // Preloads what later steps need. They retry, and report a failure.
    loadLocationData().catch(() => {});
  }

  onFieldChange = action((field: SignupField, typed: string): void => {
    const value = field === 'email' ? typed.trim() : typed;
    this.stores.notAuthorizedUserStore[field] = value;
    this.validateField(field, value);
  });

  onErrorMessageClose = (): void => {
    this.error = undefined;
  };

  openTermsAndConditionsLink = (): void => void openUrl(TERMS_AND_CONDITIONS_URL);

  onSubmit = async (): Promise<void> => {
    if (this.submitInProgress) {
      return;
    }
    const fault = this.validateForm();
    if (fault) {
      this.error = { title: fault };
      return;
    }
    this.submitInProgress = true;
    this.error = undefined;
    const { notAuthorizedUserStore, userStore } = this.stores;
    // The answer has three outcomes: false goes on, true means the address is taken, and anything
    // else means that no answer was obtained, which gets the general API message. Testing for
    // falsiness would let the last case through.
    const isInUse = await userStore.isKalvoraUser(notAuthorizedUserStore.email!);
    if (isInUse === false) {
      await this.goOn();
    } else {
      const reason = isInUse ? validationRulesMessages.emailInUseError : commonMessages.errorMessageApi;
      this.error = {
        title: intl.formatMessage(signupMessages.signUpErrorTitle),
        body: intl.formatMessage(reason),
      };
    }
    this.submitInProgress = false;
  };

  private async goOn(): Promise<void> {
    try {
      // Awaited here although `onShown` has started it, because that preload may have failed or
      // still be running.
      await loadLocationData();
      this.navigation.navigateIfOnTop('SignupPhoneNumber');
    } catch (error) {
      handleApiError({ error, message: intl.formatMessage(signupMessages.errorRegularSignup) });
    }
  }

  /** Yields what is wrong with the first field that is. */
  @action private validateForm(): string | undefined {
    const { notAuthorizedUserStore } = this.stores;
    // Checks all fields before looking for a fault, so that each one gets its mark. Stopping at
    // the first fault would leave the flags of later fields outdated.
    const faults = SIGNUP_FIELDS.map((field) =>
      this.validateField(field, notAuthorizedUserStore[field] ?? ''),
    );
    return faults.find(Boolean);
  }

  private validateField(field: SignupField, value: string): string | undefined {
    const fault = findFault(field, value);
    this[`${field}Valid`] = !fault;
    return fault;
  }
}
