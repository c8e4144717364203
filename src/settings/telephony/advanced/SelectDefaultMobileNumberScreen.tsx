/*
 * Lists all of the user's phones, marks the callback phone and makes a pressed one the primary
 * phone.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { commonMessages } from '../../../app/language/commonMessages';
import { intl } from '../../../app/language/intl';
import { StoreAwareModel } from '../../../app/stores/StoreAwareModel';
import type { UserPhone } from '../../../people/phones/UserPhone';
import type { ScreenProps } from '../../../shell/navigation/ScreenNavigation';
import { Picker } from '../../pickers/Picker';
import { describePhone } from './describePhone';
import { defaultMobileNumberMessages as texts } from './texts';

export const SelectDefaultMobileNumberScreen = observer(({ navigation }: ScreenProps) => {
  const { formatMessage } = useIntl();
  const { callBackPhone, phones } = StoreAwareModel.stores.userStore;
  const entries = phones.map((phone) => ({
    key: phone.id,
    text: describePhone(phone),
    selected: phone.id === callBackPhone?.id,
    // The saving isn't awaited, so the screen closes at once.
    onPress: () => {
      makePrimary(phone);
      navigation.goBack();
    },
  }));

  return <Picker navigation={navigation} title={formatMessage(texts.title)} entries={entries} />;
});

/** Goes on when the screen has long been closed. */
async function makePrimary(phone: UserPhone): Promise<void> {
  // The stores and the global `intl` are used because hooks work only while a component renders.
  const { callsStore, notificationsStore, userStore } = StoreAwareModel.stores;
  const isSaved = await userStore.setPrimaryPhone(phone);
  // Another phone may have been picked during the save. If phone 7 is saved but phone 9 is the
  // callback phone by then, the call for 7 ends silently.
  if (isSaved && userStore.callBackPhone?.id === phone.id) {
    notificationsStore.addTextNotification(intl.formatMessage(commonMessages.changesSavedSuccessfully));
    // What was chosen before was for the former phone.
    callsStore.isMobileCallModeChosen = false;
    // Comes after the flag is cleared, so the check for the new phone no longer finds the old
    // choice standing.
    await callsStore.checkCallThruSupportForPhoneCountry(phone);
  }
}
