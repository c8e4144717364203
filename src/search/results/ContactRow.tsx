/*
 * Shows a contact from the search as a person row. A press first hands the contact to
 * GlobalSearchService and then opens the details with the same object as route parameter, so no
 * further lookup by id happens here.
 */
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { PersonListRow } from '../../ui/rows/PersonListRow';
import { GlobalSearchService } from '../GlobalSearchService';
import type { FoundContact } from '../SearchResultItem';

interface ContactRowProps {
  searchData: FoundContact;
  navigation: ScreenNavigation;
}

export function ContactRow({ searchData: { displayName, value: contact }, navigation }: ContactRowProps) {
  const open = () => {
    GlobalSearchService.keepContact(contact);
    navigation.navigate('PersonDetails', { contact });
  };
  return (
    <PersonListRow
      person={contact}
      optionalPersonName={displayName}
      showLetter={false}
      useLetterPadding={false}
      onPress={open}
    />
  );
}
