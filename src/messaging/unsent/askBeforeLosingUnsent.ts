import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { dialogs } from '../../platform/dialogs/dialogs';
import { unsentMessages } from './texts';

/** Goes on to a sign-out, at once unless it would take unsent messages with it: then the user decides. */
export function askBeforeLosingUnsent(goOn: () => void, stay?: () => void): void {
  if (!StoreAwareModel.stores.unsentStore.isAnythingWaiting) {
    goOn();
    return;
  }
  dialogs.alert(intl.formatMessage(unsentMessages.title), intl.formatMessage(unsentMessages.body), [
    { text: intl.formatMessage(commonMessages.cancel), style: 'cancel', ...(stay && { onPress: stay }) },
    { text: intl.formatMessage(commonMessages.continue), style: 'destructive', onPress: goOn },
  ]);
}
