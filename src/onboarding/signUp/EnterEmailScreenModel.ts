/*
 * Completes a provider sign-up that lacks an e-mail address. The address lives in the store's
 * `socialSignupData`, next to the names the provider gave, and `createSocialAccount` runs once it
 * is valid.
 */
import { action } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { passesRules } from '../../app/passesRules';
import { ScreenModel } from '../../app/ScreenModel';
import { observed } from '../../app/state/model';
import { EMAIL } from '../../app/validationPatterns';
import type { ValidationError } from '../../ui/inputs/ValidationPopup';
import { createSocialAccount, signupError } from './createSocialAccount';
import { finishSignup } from './finishSignup';
import { signupEmailMessages } from './texts';

/** Asks for the e-mail address that a provider has kept to itself, and signs up with it. */
export class EnterEmailScreenModel extends ScreenModel {
  /**
   * Starts out true, so that an empty field is not marked before anything is typed or submitted.
   */
  @observed accessor emailValid = true;
  @observed accessor submitInProgress = false;
  @observed accessor validationError: ValidationError | undefined;

  get email(): string {
    return this.stores.notAuthorizedUserStore.socialSignupData.email ?? '';
  }

  onChangeText = action((typed: string): void => {
    const { notAuthorizedUserStore } = this.stores;
    const email = typed.trim();
    // Replaces the object but keeps the names in it. This comes before `validateFields`, which
    // reads the address back from the store.
    notAuthorizedUserStore.socialSignupData = { ...notAuthorizedUserStore.socialSignupData, email };
    this.validateFields();
  });

  onValidationErrorMessageClose = (): void => {
    this.validationError = undefined;
  };

  onSubmit = async (): Promise<void> => {
    if (this.submitInProgress) {
      return;
    }
    this.validateFields();
    this.validationError = this.emailValid
      ? undefined
      : { title: intl.formatMessage(signupEmailMessages.emailValidationError) };
    if (!this.emailValid) {
      return;
    }
    // Read before the wait, so that a failure is worded for the provider this submit was made
    // with.
    const { signupType } = this.stores.notAuthorizedUserStore;
    this.submitInProgress = true;
    try {
      finishSignup(await createSocialAccount());
    } catch (error) {
      // Released on failure alone: after a success, a further submit must not create a second
      // account.
      this.submitInProgress = false;
      handleApiError({ error, message: signupError(signupType) });
    }
  };

  private validateFields(): void {
    this.emailValid = passesRules(this.email, EMAIL);
  }
}
