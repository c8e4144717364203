/*
 * Shows the rows of a `ConversationListModel` in a paged list and opens conversations through the
 * given navigation. The model's two loading states are drawn differently: `isLoading` replaces the
 * list with a centred spinner, while `isReloading` only adds a small one above rows that stay in
 * place. An empty list gets an arrow and a hint instead of rows.
 */
import { observer } from 'mobx-react-lite';
import { useCallback } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { arrow_up_right, icon_progress_grey } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { ProgressView } from '../../ui/images/ProgressView';
import { PagedList } from '../../ui/lists/PagedList';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { ConversationListItem } from './ConversationListItem';
import { ConversationListModel } from './ConversationListModel';
import { conversationsMessages } from './texts';

interface ConversationListProps {
  /** Only groups. */
  isGroup?: boolean;
  navigation: ScreenNavigation;
  /** Padding at the end, for what floats over the list. */
  bottomSpace?: number;
}

/** The user's conversations, sorted by their latest message. */
export const ConversationList = observer(
  ({ isGroup = false, navigation, bottomSpace = 0 }: ConversationListProps) => {
    const list = useScreenModel(() => new ConversationListModel(isGroup));
    const { formatMessage } = useIntl();
    // Keeps its identity while `navigation` stays the same, so a change of `isReloading` doesn't
    // hand the list a new row renderer.
    const renderRow = useCallback(
      ({ item }: { item: Conversation }) => (
        <ConversationListItem conversation={item} navigate={navigation.navigate} />
      ),
      [navigation],
    );

    // Returns before the list is built, so the empty view can't show up while the first
    // conversations are still on their way.
    if (list.isLoading) {
      return (
        <View style={styles.loading}>
          <ProgressView />
        </View>
      );
    }
    // It is shown with each new connection and each page, so it takes no room: the rows would jump.
    const reloading = (
      <View style={styles.reloadingPlace}>
        {list.isReloading && <ProgressView src={icon_progress_grey} style={styles.reloading} />}
      </View>
    );
    // With a `bottomSpace` of 0 the second content style is `false`, which React Native ignores,
    // so no padding is set at the end.
    return (
      <PagedList
        list={list.rows}
        renderRow={renderRow}
        keyOf={keyOf}
        rowHeight={ROW_HEIGHT}
        header={reloading}
        empty={
          <View style={styles.empty}>
            <PictureView src={arrow_up_right} style={styles.arrow} />
            <Text style={styles.emptyText}>{formatMessage(conversationsMessages.emptyViewText)}</Text>
          </View>
        }
        contentStyle={[styles.rows, bottomSpace > 0 && { paddingBottom: bottomSpace }]}
      />
    );
  },
);

const ROW_HEIGHT = 75;

/**
 * A conversation without an address falls back to its id. The function lives outside the
 * component, so it is the same one at each render.
 */
const keyOf = ({ jid, id }: Conversation) => jid?.bare ?? id;

/**
 * `reloadingPlace` has no height, and its spinner is positioned absolutely, starting 12 above it.
 * The `zIndex` lifts it over the rows that follow.
 */
const styles = StyleSheet.create({
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  reloadingPlace: { height: 0, zIndex: 1 },
  reloading: { position: 'absolute', top: -12 },
  empty: { flex: 1 },
  arrow: { width: 70, height: 93, alignSelf: 'flex-end', marginRight: 16, tintColor: Palette.Iron },
  emptyText: { ...Typography.Regular1, color: Palette.DarkGrey, textAlign: 'center', marginTop: 24 },
  rows: { paddingTop: 16 },
});
