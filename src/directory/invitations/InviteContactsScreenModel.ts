/*
 * Gives the screen its search text and the matching contacts, and refreshes the contacts
 * permission when the screen is shown.
 */
import { observed } from '../../app/state/model';
import type { Contact } from '../../people/contacts/Contact';
import { CONTACT_STATES } from '../../people/contacts/contactConstants';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

/** The phone's contacts. Each can be invited to the team with one tap. */
export class InviteContactsScreenModel extends NavigatingScreenModel {
  @observed accessor searchText = '';

  protected override async onShown(): Promise<void> {
    const state = await this.stores.contactsStore.refreshContactsPermission();
    // The user may have moved on during the await, and goBack would then act on a different
    // screen.
    if (state === CONTACT_STATES.NOT_PERMITTED && this.navigation.isOnTop) {
      this.goBack();
    }
  }

  get isGathering(): boolean {
    return this.stores.contactsStore.state === CONTACT_STATES.GATHERING;
  }

  /**
   * Takes the text as an argument, so that the caller can pass a deferred value instead of the
   * current searchText.
   */
  find(text: string): readonly Contact[] {
    const { contactsStore } = this.stores;
    return this.isGathering ? [] : contactsStore.filterContacts(contactsStore.renderedContacts, text);
  }

  updateSearchText = (text: string): void => {
    this.searchText = text;
  };

  resetSearchText = (): void => {
    this.searchText = '';
  };
}
