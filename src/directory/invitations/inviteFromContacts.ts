import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';

/** Opens the list of the phone's contacts for invitations. Without permission to read them the screen stays. */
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
