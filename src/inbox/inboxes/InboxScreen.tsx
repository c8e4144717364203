/*
 * Draws one inbox, the user's own or the unassigned one, with a header for search and filters
 * above a paged list. InboxScreenModel decides which inbox it is and supplies rows, filters and
 * loading flags; the components here only lay them out and pass presses back. A placeholder stands
 * in until the first load is done. Later reloads leave the rows in place and add a small spinner
 * by the title.
 */
import { observer } from 'mobx-react-lite';
import { useCallback } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaFrame } from 'react-native-safe-area-context';
import { commonMessages } from '../../app/language/commonMessages';
import { useScreenModel } from '../../app/ScreenModel';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { IconButton } from '../../ui/buttons/IconButton';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { HeaderSearchButton } from '../../ui/headers/HeaderSearchButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { icon_coffee, icon_filter, icon_progress_grey } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { ProgressView } from '../../ui/images/ProgressView';
import { PagedList } from '../../ui/lists/PagedList';
import { ListPlaceholder } from '../../ui/rows/ListPlaceholder';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { filtersMessages } from '../filters/texts';
import { CsgConversationListItem } from './CsgConversationListItem';
import { InboxScreenModel } from './InboxScreenModel';
import { csgInboxMessages } from './texts';

/** The width of the buttons on both sides of the search. */
const ROOM_BESIDE_SEARCH = 120;
/**
 * Tells the list how high a row is. CsgConversationListItem sets no height of its own, so this
 * number has to be kept in step with its styles by hand.
 */
const ROW_HEIGHT = 96;

/**
 * The title element is built once and used in both branches: above the placeholder during the
 * first load, and as the list's header afterwards.
 */
export const InboxScreen = observer(({ navigation }: ScreenProps) => {
  const inbox = useScreenModel(() => new InboxScreenModel(navigation));
  const { isLoading, isUserInbox } = inbox;
  // Memoised so that the list receives the same function on each render; a new function would look
  // like a changed prop.
  const renderRow = useCallback(
    ({ item }: { item: CsgConversation }) => (
      <CsgConversationListItem conversation={item} navigate={navigation.navigate} />
    ),
    [navigation],
  );
  const { formatMessage } = useIntl();
  const title = (
    <>
      <ScreenTitle
        title={formatMessage(isUserInbox ? csgInboxMessages.titleMy : csgInboxMessages.titleUnassigned)}
      />
      {/* It is shown with each new connection, so it takes no room: the rows would jump. */}
      <View style={styles.reloadingPlace}>
        {!isLoading && inbox.isReloading && (
          <ProgressView src={icon_progress_grey} style={styles.reloading} />
        )}
      </View>
    </>
  );

  // EmptyInbox is handed over only in the loaded branch, so nobody is told that an inbox is empty
  // while its first load is still running.
  return (
    <>
      <InboxHeader inbox={inbox} goBack={() => navigation.goBack()} />
      {isLoading ? (
        <>
          {title}
          <ListPlaceholder />
        </>
      ) : (
        <PagedList
          list={inbox.rows}
          renderRow={renderRow}
          keyOf={keyOf}
          rowHeight={ROW_HEIGHT}
          header={title}
          empty={<EmptyInbox />}
        />
      )}
    </>
  );
});

/**
 * Falls back to the id for a conversation without a jid. As a module constant it keeps its
 * identity between renders, without a useCallback.
 */
const keyOf = ({ jid, id }: CsgConversation) => jid?.bare ?? id;

/**
 * An observer of its own: the filter count and the unread dot are read here and not in
 * InboxScreen, so their changes redraw the header and leave the screen around it alone.
 */
const InboxHeader = observer(({ inbox, goBack }: { inbox: InboxScreenModel; goBack: () => void }) => {
  const { formatMessage } = useIntl();
  // The search button gets the width that the other buttons leave: in a frame of 390 it is 390 -
  // 120 = 270. The hook renders the header again when the frame changes, for example on rotation.
  const { width } = useSafeAreaFrame();
  // Drives the badge and the tint alike: with 0 the icon stays dark blue, from 1 on it has the
  // accent colour.
  const { appliedFiltersNumber } = inbox.filters;
  const tintColor = appliedFiltersNumber ? Palette.Accent : Palette.DarkBlue;
  return (
    <ScreenHeader
      left={
        <View style={styles.left}>
          <HeaderButton
            onPress={goBack}
            shouldDisplayUnreadDot={inbox.hasOtherInboxNews}
            unreadDotContainerStyle={styles.dot}
          />
          <HeaderSearchButton
            text={formatMessage(commonMessages.commonSearch)}
            onPress={inbox.onSearchPress}
            containerStyle={[styles.search, { width: width - ROOM_BESIDE_SEARCH }]}
          />
        </View>
      }
      right={
        <IconButton
          src={icon_filter}
          onPress={inbox.onFilterPress}
          accessibilityLabel={formatMessage(filtersMessages.title)}
          badgeNumber={appliedFiltersNumber}
          badgeStyle={[styles.badge, appliedFiltersNumber > 9 && styles.wideBadge]}
          imageStyle={[styles.icon, { tintColor }]}
        />
      }
    />
  );
});

/**
 * Reads no observable state and therefore needs no observer. The bottom padding of 96 against 32
 * at the top puts the content (96 - 32) / 2 = 32 above the middle.
 */
function EmptyInbox() {
  const { formatMessage } = useIntl();
  return (
    <View style={styles.middle}>
      <PictureView src={icon_coffee} style={styles.coffee} />
      <Text style={styles.emptyHeader}>{formatMessage(csgInboxMessages.emptyViewHeaderText)}</Text>
      <Text style={styles.emptyBody}>{formatMessage(csgInboxMessages.emptyViewBodyText)}</Text>
    </View>
  );
}

/**
 * The spinner is drawn 20 above its place, beside the title, and the zIndex keeps it over what
 * follows. A wideBadge overrides only the right offset: with 10 filters the badge moves from 4 to
 * -2, which gives the second digit 6 more.
 */
const styles = StyleSheet.create({
  left: { flexDirection: 'row', alignItems: 'center' },
  dot: { position: 'absolute', right: 8, top: 8 },
  search: { height: 45, marginLeft: 4, borderRadius: 6, backgroundColor: Palette.LightGrey },
  icon: { width: 24, height: 24 },
  badge: { position: 'absolute', right: 4, top: 2, color: Palette.Accent },
  wideBadge: { right: -2 },
  reloadingPlace: { height: 0, zIndex: 1 },
  reloading: { position: 'absolute', top: -20 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 32, paddingBottom: 96 },
  coffee: { width: 72, height: 72, tintColor: Palette.Iron, marginBottom: 24 },
  emptyHeader: { ...Typography.Heading2, textAlign: 'center' },
  emptyBody: { ...Typography.Regular2, color: Palette.DarkGrey, textAlign: 'center', marginTop: 8 },
});
