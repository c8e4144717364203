import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { useIntl } from 'react-intl';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { TypedNumberRow } from '../../calls/transfer/TypedNumberRow';
import type { Contact } from '../../people/contacts/Contact';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { Button } from '../../ui/buttons/Button';
import { ListPlaceholder } from '../../ui/rows/ListPlaceholder';
import { PersonListRow } from '../../ui/rows/PersonListRow';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { ContactsListModel, type ContactsListOptions } from './ContactsListModel';
import { LetterList } from './LetterList';
import { SyncProgressBar } from './SyncProgressBar';
import { contactsListMessages } from './texts';

interface ContactsListProps extends ContactsListOptions {
  navigation: ScreenNavigation;
}

/** The phone's contacts by name: all of them, search results, or targets for a call transfer. */
export const ContactsList = observer(({ navigation, ...options }: ContactsListProps) => {
  const { searchText = '', selectionList = false } = options;
  const list = useScreenModel(() => new ContactsListModel(navigation));
  const { formatMessage } = useIntl();
  useEffect(() => list.onSearchTextChange(options));

  if (!list.isPermitted) {
    return <ConnectContacts list={list} />;
  }
  const contacts = list.find(searchText);
  const hasTypedNumber = list.hasTypedNumber(options);
  if (!contacts.length && !list.isGathering && !hasTypedNumber) {
    return <ListPlaceholder text={formatMessage(contactsListMessages.noContactsText)} />;
  }
  return (
    <View style={styles.list}>
      {list.isSyncProgressShown && <SyncProgress list={list} />}
      <LetterList
        people={contacts}
        keyOf={keyOf}
        renderRow={(contact, showLetter) => (
          <ContactRow
            contact={contact}
            showLetter={showLetter}
            list={list}
            isSelection={selectionList}
            onPress={() => list.onContactPress(contact, options)}
          />
        )}
        header={
          hasTypedNumber ? (
            <TypedNumberRow
              number={searchText}
              checked={list.selectedPhoneNumber === searchText}
              onPress={() => list.onTypedNumberPress(options)}
            />
          ) : undefined
        }
      />
    </View>
  );
});

const keyOf = ({ key }: Contact) => key;

interface ContactRowProps {
  contact: Contact;
  showLetter: boolean;
  list: ContactsListModel;
  /** A tap selects the contact. */
  isSelection: boolean;
  onPress: () => void;
}

const ContactRow = observer(({ contact, showLetter, list, isSelection, onPress }: ContactRowProps) => {
  const { formatMessage } = useIntl();
  const { contactFreeToCall, contactSyncInProgress } = contactsListMessages;
  const isChosen = isSelection ? list.selectedContact?.key === contact.key : undefined;
  const subText = list.isSynced ? contact.isFreeToCall && contactFreeToCall : contactSyncInProgress;
  return (
    <PersonListRow
      person={contact}
      subText={subText && formatMessage(subText)}
      showLetter={showLetter}
      useLetterPadding
      selectable={isChosen === undefined ? 'none' : 'single-marked'}
      checked={isChosen}
      onPress={onPress}
    />
  );
});

const SyncProgress = observer(({ list }: { list: ContactsListModel }) => {
  const { formatMessage } = useIntl();
  return (
    <View style={styles.progress}>
      <SyncProgressBar
        value={list.syncProgress}
        errorText={list.hasSyncFailed ? formatMessage(contactsListMessages.contactsSyncErrorProgressBar) : ''}
      />
    </View>
  );
});

const ConnectContacts = observer(({ list }: { list: ContactsListModel }) => {
  const { formatMessage } = useIntl();
  return (
    <ScrollView contentContainerStyle={styles.connect} keyboardShouldPersistTaps="handled">
      <Text accessibilityRole="header" style={styles.connectTitle}>
        {formatMessage(contactsListMessages.noContactsTitle)}
      </Text>
      <Text style={styles.connectText}>{formatMessage(contactsListMessages.noContactsSubtitle)}</Text>
      <Button
        componentStyle="success"
        title={formatMessage(contactsListMessages.noContactsButton)}
        onPress={list.connectContacts}
        style={styles.connectButton}
      />
    </ScrollView>
  );
});

const styles = StyleSheet.create({
  list: { flex: 1 },
  progress: { paddingHorizontal: 16, paddingVertical: 12 },
  connect: { flexGrow: 1, justifyContent: 'center', padding: 24 },
  connectTitle: { ...Typography.Heading4, textAlign: 'center' },
  connectText: { ...Typography.Regular1, color: Palette.DarkGrey, textAlign: 'center', marginTop: 8 },
  connectButton: { marginTop: 32 },
});
