/*
 * Lists contacts under a search field and turns the picked one into a transfer target. The typed
 * text is state here and goes down to the list as searchText. The list answers with a string,
 * which is first looked up as a contact's id and, if no contact has it, taken as a number.
 */
import { useState } from 'react';
import { useIntl } from 'react-intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ContactsList } from '../../directory/people/ContactsList';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { TargetSearch } from './TargetSearch';
import { numberTarget, type TargetTabProps } from './TransferTarget';
import { contactsListForTransferMessages } from './texts';

/** The phone's contacts. */
export function ContactsListForTransfer({ navigation, selectionChanged }: TargetTabProps & ScreenProps) {
  const { formatMessage } = useIntl();
  const [searchText, setSearchText] = useState('');
  const selectedContactChanged = (choice: string) => {
    const contact = StoreAwareModel.stores.contactsStore.getContactById(choice);
    if (contact) {
      // Until it is uploaded, a contact has the address book's id, by which the service may know somebody else.
      const destination = contact.isNamedByService ? choice : contact.phones[0]?.number;
      // A contact that the service doesn't name and that has no phone gives no destination, so the
      // tab's choice is cleared.
      selectionChanged(destination ? { destination, name: contact.listedName } : undefined);
    } else {
      // The string becomes both destination and name.
      selectionChanged(choice ? numberTarget(choice) : undefined);
    }
  };
  return (
    <>
      <TargetSearch
        placeholder={formatMessage(contactsListForTransferMessages.searchPlaceholderText)}
        onTextChange={setSearchText}
      />
      <ContactsList
        navigation={navigation}
        searchText={searchText}
        selectionList
        supportsTransfer
        selectionChanged={selectedContactChanged}
      />
    </>
  );
}
