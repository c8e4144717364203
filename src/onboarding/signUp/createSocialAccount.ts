import { intl } from '../../app/language/intl';
import { FACEBOOK, GOOGLE, LINKEDIN } from '../../app/session/socialProviders';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { NotAuthorizedUserStore } from '../NotAuthorizedUserStore';
import type { SignupMethod } from './finishSignup';
import { signupMessages } from './texts';

const errorMessages = {
  [FACEBOOK]: signupMessages.errorFacebook,
  [GOOGLE]: signupMessages.errorGoogle,
  [LINKEDIN]: signupMessages.errorLinkedin,
  regular: signupMessages.errorRegularSignup,
};

/** What to say of a sign-up that has failed. */
export function signupError(type: NotAuthorizedUserStore['signupType']): string {
  return intl.formatMessage(errorMessages[type]);
}

/** Signs up, and in, with what the provider and the person have told. */
export async function createSocialAccount(): Promise<SignupMethod> {
  const { notAuthorizedUserStore } = StoreAwareModel.stores;
  // Afterwards the store is empty.
  const { loginMethod, pendingToken } = notAuthorizedUserStore;
  await notAuthorizedUserStore.createSocialSignupAndLogin();
  return { loginMethod, loginMethodId: pendingToken?.userId };
}
