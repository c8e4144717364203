/*
 * Lists the phone's contacts with a search field on top and an invite button beside those who can
 * be invited. Typed text goes from SearchInput to the model's searchText; FoundContacts reads it
 * there and passes a deferred copy to Contacts, which filters with invitation.find. While the
 * contacts are being gathered, find returns nothing and an overlay shows the progress.
 */
import { LegendList } from '@legendapp/list/react-native';
import { observer } from 'mobx-react-lite';
import { memo, useDeferredValue } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { Contact } from '../../people/contacts/Contact';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { icon_progress_grey } from '../../ui/images/icons';
import { ProgressView } from '../../ui/images/ProgressView';
import { pressedBesideKeyboard } from '../../ui/inputs/pressedBesideKeyboard';
import { SearchInput } from '../../ui/inputs/SearchInput';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Palette } from '../../ui/tokens/Palette';
import { PAGE_MARGIN } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { contactsListMessages } from '../people/texts';
import { ContactInviteRow } from './ContactInviteRow';
import { InviteContactsScreenModel } from './InviteContactsScreenModel';
import { inviteContactsMessages } from './texts';

export const InviteContactsScreen = observer(({ navigation }: ScreenProps) => {
  const invitation = useScreenModel(() => new InviteContactsScreenModel(navigation));
  const { formatMessage } = useIntl();

  // The gathering overlay comes last, so it is drawn above the list, and its pointerEvents of
  // 'none' let touches through to what lies below.
  return (
    <>
      <ScreenHeader left={<HeaderButton icon="close" onPress={invitation.goBack} />} />
      <ScreenContainer forceInset={{ bottom: 'always', top: 'never' }}>
        <FoundContacts invitation={invitation} />
      </ScreenContainer>
      <KeyboardSpacer />
      {invitation.isGathering && (
        <View style={styles.gathering}>
          <ProgressView src={icon_progress_grey} style={styles.progress} />
          <Text style={styles.gatheringText}>
            {formatMessage(inviteContactsMessages.gatheringContactsText)}
          </Text>
        </View>
      )}
    </>
  );
});

interface PartProps {
  invitation: InviteContactsScreenModel;
}

/** Deferred, so that typing stays fast while the list is filtered. */
const FoundContacts = observer(({ invitation }: PartProps) => (
  <Contacts invitation={invitation} searchText={useDeferredValue(invitation.searchText)} />
));

/**
 * An observer component is memoized as well. When 'a' becomes 'an', the urgent render still passes
 * 'a' and can skip this list; a second, interruptible render then filters with 'an'.
 */
const Contacts = observer(({ invitation, searchText }: PartProps & { searchText: string }) => (
  <LegendList
    data={invitation.find(searchText)}
    keyExtractor={keyOf}
    renderItem={renderRow}
    ListHeaderComponent={<ListHeader invitation={invitation} />}
    ListEmptyComponent={invitation.isGathering ? undefined : <NobodyFound />}
    estimatedItemSize={64}
    recycleItems
    {...pressedBesideKeyboard}
    style={styles.list}
  />
));

/**
 * Used only when gathering is over, as an empty list before that says nothing about the search.
 */
function NobodyFound() {
  const { formatMessage } = useIntl();
  return (
    <View style={styles.nobody}>
      <Text style={styles.nobodyText}>{formatMessage(contactsListMessages.noContactsText)}</Text>
    </View>
  );
}

/** Memoized, since the list is redrawn with each typed letter. */
const ListHeader = memo(({ invitation }: PartProps) => {
  // This part must read no observed value, as memo alone wouldn't redraw it for one. The typed
  // text only goes out to the model, whose callbacks are arrow functions and so can be passed
  // without a wrapper.
  const { formatMessage } = useIntl();
  return (
    <>
      <ScreenTitle title={formatMessage(inviteContactsMessages.headerText)} />
      <SearchInput
        placeholder={formatMessage(inviteContactsMessages.searchPlaceholderText)}
        onTextUpdate={invitation.updateSearchText}
        onTextClear={invitation.resetSearchText}
        displaySearchIcon
        containerStyle={styles.search}
      />
    </>
  );
});

/**
 * Both functions are defined outside the components, so that the list gets the same ones on each
 * render.
 */
const keyOf = ({ key }: Contact) => key;
/**
 * With recycleItems a row component is reused for other contacts while scrolling, so a row must
 * take everything from its contact and keep no local state about it.
 */
const renderRow = ({ item }: { item: Contact }) => <ContactInviteRow contact={item} />;

const styles = StyleSheet.create({
  list: { flex: 1 },
  search: {
    height: 48,
    marginHorizontal: PAGE_MARGIN,
    marginBottom: 16,
    paddingHorizontal: 12,
    borderRadius: 6,
    backgroundColor: Palette.LightGrey,
  },
  nobody: { alignItems: 'center', paddingVertical: 48 },
  nobodyText: { ...Typography.Regular2, color: Palette.DarkGrey },
  gathering: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    pointerEvents: 'none',
  },
  progress: { width: 24, height: 24 },
  gatheringText: { ...Typography.Regular2, color: Palette.VeryLightGrey },
});
