import type { Id } from 'core-client';
import { action } from 'mobx';
import { observed } from '../../app/state/model';
import type { Contact } from '../../people/contacts/Contact';
import { CONTACT_STATES } from '../../people/contacts/contactConstants';
import { isCompleteNumber, isPhoneNumber } from '../../people/phones/phoneNumberHelpers';
import { GlobalSearchService } from '../../search/GlobalSearchService';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

const { GATHERED_AND_SYNCED, GATHERING, NOT_PERMITTED, SYNC_ERROR, SYNCING } = CONTACT_STATES;

/** Options of the screen that uses the list. */
export interface ContactsListOptions {
  searchText?: string;
  /** A tap selects a contact instead of opening it. */
  selectionList?: boolean;
  /** Called with the id of the selected contact or the typed number, and with "" when the selection ends. */
  selectionChanged?: (choice: Id) => void;
  /** The contacts are search results. */
  isSearchResultTypeContact?: boolean;
  /** A typed number can be selected as well. */
  supportsTransfer?: boolean;
}

/** The phone's contacts with the progress of their upload, and the selected one. */
export class ContactsListModel extends NavigatingScreenModel {
  /** It keeps its key when the service gives it another id. */
  @observed accessor selectedContact: Contact | undefined;
  /** The typed number, if it is selected instead of a contact. */
  @observed accessor selectedPhoneNumber = '';

  get selected(): Id {
    return this.selectedContact?.id ?? '';
  }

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

  /** The progress of reading the contacts, and then of uploading them. */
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

  onContactPress(contact: Contact, options: ContactsListOptions): void {
    if (options.selectionList) {
      this.choose({ selectedContact: contact }, options);
      return;
    }
    if (options.isSearchResultTypeContact) {
      GlobalSearchService.keepContact(contact);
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

  /** A contact or number that is no longer on screen is deselected, so that the call isn't transferred to it. */
  onSearchTextChange(options: ContactsListOptions): void {
    const { selectedContact, selectedPhoneNumber } = this;
    const isSeen = selectedContact
      ? this.find(options.searchText).some(({ key }) => key === selectedContact.key)
      : selectedPhoneNumber === options.searchText;
    if ((selectedContact || selectedPhoneNumber) && !isSeen) {
      this.choose({}, options);
    }
  }

  @action
  private choose(
    {
      selectedContact,
      selectedPhoneNumber = '',
    }: { selectedContact?: Contact; selectedPhoneNumber?: string },
    { selectionChanged }: ContactsListOptions,
  ): void {
    this.selectedContact = selectedContact;
    this.selectedPhoneNumber = selectedPhoneNumber;
    selectionChanged?.(this.selected || selectedPhoneNumber);
  }
}
