import type { Provider } from 'core-client';
import { ConnectionStore } from '../app/connection/ConnectionStore';
import { isUnanswered } from '../app/errors/apiErrors';
import { commonMessages } from '../app/language/commonMessages';
import { intl } from '../app/language/intl';
import type { loginMessages } from './login/texts';

/**
 * What to say of a failed sign-in with an account elsewhere. Only an answer tells that it is not connected, and what a
 * provider's own kit fails for without a network is the network.
 */
export function providerFailureText(
  type: Provider,
  error: unknown,
  notConnected: typeof loginMessages.errorSocialLoginVerify,
): string {
  return isUnanswered(error) || !ConnectionStore.connected
    ? intl.formatMessage(commonMessages.errorMessageApi)
    : intl.formatMessage(notConnected, { accountType: intl.formatMessage(commonMessages[type]) });
}
