/*
 * Lists what the global search store remembers of earlier searches, in sections for phrases,
 * people, customers, contacts and labels. Pressing a phrase hands it to `searchText`, while the
 * other rows get the found item and mostly the navigation. A section without rows leaves out its
 * heading too.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { type MessageDescriptor, useIntl } from 'react-intl';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import type { ScreenNavigation } from '../shell/navigation/ScreenNavigation';
import { IconAvatar } from '../ui/avatars/IconAvatar';
import { icon_search } from '../ui/images/icons';
import { Palette } from '../ui/tokens/Palette';
import { Typography } from '../ui/tokens/Typography';
import { ContactRow } from './results/ContactRow';
import { CompanyRow, ParticipantRow } from './results/CustomerRows';
import { LabelRow } from './results/LabelRow';
import { MemberRow } from './results/MemberRow';
import { SearchRow } from './results/SearchRow';
import { sortByName } from './SearchResultItem';
import { recentSearchesMessages } from './texts';

interface RecentSearchesViewProps {
  navigation: ScreenNavigation;
  /**
   * Receives the phrase itself, which a recent search keeps in `relatedObjectId`.
   */
  searchText: (phrase: string) => void;
}

/** The user's recent searches and the results that they have opened. */
export const RecentSearchesView = observer(({ navigation, searchText }: RecentSearchesViewProps) => {
  // Read inside the observer, so the view renders again when the history arrives, and when a store
  // gets an entity that was missing from a list.
  const { recentSearchHistory } = StoreAwareModel.stores.globalSearchStore;
  // Only a history that isn't loaded stops here. One that is loaded but empty goes on and gives a
  // scroll view without sections.
  if (!recentSearchHistory) {
    return null;
  }
  // Participants and companies share one section, so they are merged and sorted by name, while the
  // other lists keep the order of the history. Their keys start with the kind, since a participant
  // and a company with the same id would otherwise clash in that one list.
  const { companies, contacts, labels, members, participants, phrases } = recentSearchHistory;
  return (
    <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.content}>
      <Section title={recentSearchesMessages.recentSearches}>
        {phrases.map(({ id, relatedObjectId: phrase }) => (
          <SearchRow
            key={id}
            picture={<IconAvatar size="small" src={icon_search} />}
            text={phrase}
            onPress={() => void searchText(phrase)}
          />
        ))}
      </Section>
      <Section title={recentSearchesMessages.recentPeople}>
        {members.map((found) => (
          <MemberRow key={found.value.id} searchData={found} navigation={navigation} />
        ))}
      </Section>
      <Section title={recentSearchesMessages.recentCustomers}>
        {sortByName([...participants, ...companies]).map((found) =>
          found.type === 'participant' ? (
            <ParticipantRow key={`participant ${found.value.id}`} searchData={found} />
          ) : (
            <CompanyRow key={`company ${found.value.id}`} searchData={found} />
          ),
        )}
      </Section>
      <Section title={recentSearchesMessages.recentContacts}>
        {contacts.map((found) => (
          <ContactRow key={found.value.id} searchData={found} navigation={navigation} />
        ))}
      </Section>
      <Section title={recentSearchesMessages.recentLabels}>
        {labels.map((found) => (
          <LabelRow key={found.value.id} searchData={found} navigation={navigation} />
        ))}
      </Section>
    </ScrollView>
  );
});

/**
 * Each use passes a single mapped array, so `children.length` is the number of rows; with 0 the
 * result is `false`, which React draws as nothing. A second child next to the mapped array would
 * break this, because `children` would then have two entries even when there are no rows.
 */
function Section({ title, children }: { title: MessageDescriptor; children: ReactNode[] }) {
  const { formatMessage } = useIntl();
  return (
    children.length > 0 && (
      <>
        <Text accessibilityRole="header" style={styles.title}>
          {formatMessage(title)}
        </Text>
        <View style={styles.rows}>{children}</View>
      </>
    )
  );
}

const styles = StyleSheet.create({
  content: { paddingVertical: 20 },
  title: { ...Typography.Small1, color: Palette.DarkGrey, marginLeft: 15 },
  rows: { paddingVertical: 10 },
});
