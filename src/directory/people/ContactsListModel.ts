import type { Id } from 'core-client';
import { action } from 'mobx';
import { observed } from '../../app/state/model';
import type { Contact } from '../../people/contacts/Contact';
import { CONTACT_STATES } from '../../people/contacts/contactConstants';
import { isCompleteNumber, isPhoneNumber } from '../../people/phones/phoneNumberHelpers';
import { GlobalSearchService } from '../../search/GlobalSearchService';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

const { GATHERED_AND_SYNCED, GATHERING, NOT_PERMITTED, SYNC_ERROR, SYNCING } = CONTACT_STATES;

/** How the screen around the contacts wants them. */
export interface ContactsListOptions {
  searchText?: string;
  /** A tap chooses a contact and opens nothing. */
  selectionList?: boolean;
  /** Told of the id of the contact, or the typed number, that is chosen; "" when it no longer is. */
  selectionChanged?: (choice: Id) => void;
  /** The contacts are what a search has found. */
  isSearchResultTypeContact?: boolean;
  /** A typed number can be chosen as well. */
  supportsTransfer?: boolean;
}

/** The phone's contacts: how far the service has them, and which one is chosen. */
export class ContactsListModel extends NavigatingScreenModel {
  /** The id of the contact that is chosen. */
  @observed accessor selected: Id = '';
  /** The typed number that is chosen in place of a contact. */
  @observed accessor selectedPhoneNumber = '';

  protected override onShown(): void {
    this.stores.contactsStore.refreshContactsPermission();
  }

  get isPermitted(): boolean {
    return this.stores.contactsStore.state !== NOT_PERMITTED;
  }

  get isGathering(): boolean {
    return this.stores.contactsStore.state === GATHERING;
  }

  get hasSyncFailed(): boolean {
    return this.stores.contactsStore.state === SYNC_ERROR;
  }

  get isSyncProgressShown(): boolean {
    return this.isGathering || this.hasSyncFailed || this.stores.contactsStore.state === SYNCING;
  }

  /** First of the reading, then of the upload. */
  get syncProgress(): number {
    const { gatherProgress, syncProgress } = this.stores.contactsStore;
    return this.isGathering ? gatherProgress : syncProgress;
  }

  get isSynced(): boolean {
    return this.stores.contactsStore.state === GATHERED_AND_SYNCED;
  }

  find(text: string | undefined): readonly Contact[] {
    const { contactsStore } = this.stores;
    return contactsStore.filterContacts(contactsStore.renderedContacts, text);
  }

  connectContacts = (): void => {
    this.stores.contactsStore.getContacts({ manualContactSync: true });
  };

  async onContactPress(contact: Contact, options: ContactsListOptions): Promise<void> {
    if (options.selectionList) {
      this.choose({ selected: contact.id ?? '' }, options);
      return;
    }
    if (options.isSearchResultTypeContact && contact.id) {
      await GlobalSearchService.setRecentSearchEntry('CONTACT', contact.id);
      if (!this.navigation.isOnTop) {
        return;
      }
    }
    this.navigation.navigate('PersonDetails', { contact });
  }

  // A typed number

  hasTypedNumber({ searchText, supportsTransfer }: ContactsListOptions): boolean {
    return !!supportsTransfer && isPhoneNumber(searchText);
  }

  onTypedNumberPress(options: ContactsListOptions): void {
    const { searchText = '' } = options;
    if (isCompleteNumber(searchText)) {
      this.choose({ selectedPhoneNumber: searchText }, options);
    }
  }

  /** A call must not go to whoever is no longer on the screen. */
  onSearchTextChange(options: ContactsListOptions): void {
    const { selected, selectedPhoneNumber } = this;
    const isSeen = selected
      ? this.find(options.searchText).some(({ id }) => id === selected)
      : selectedPhoneNumber === options.searchText;
    if ((selected || selectedPhoneNumber) && !isSeen) {
      this.choose({}, options);
    }
  }

  @action
  private choose(
    { selected = '', selectedPhoneNumber = '' }: { selected?: Id; selectedPhoneNumber?: string },
    { selectionChanged }: ContactsListOptions,
  ): void {
    this.selected = selected;
    this.selectedPhoneNumber = selectedPhoneNumber;
    selectionChanged?.(selected || selectedPhoneNumber);
  }
}
