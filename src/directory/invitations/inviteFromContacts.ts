import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';

/** Lets the user choose among the phone's contacts. Who doesn't let the app see them stays on the screen. */
export async function inviteFromContacts(navigation: ScreenNavigation): Promise<void> {
  const { contactsStore } = StoreAwareModel.stores;
  const isConnected = await contactsStore.getContacts({
    syncOnlyIfNotPermitted: true,
    manualContactSync: true,
  });
  if (isConnected) {
    navigation.navigateIfOnTop('InviteContacts');
  }
}
