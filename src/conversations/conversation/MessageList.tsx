import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import type { ArchiveId } from 'core-client';
import { compareShallow } from 'mobx';
import { type ReactElement, type Ref, useState } from 'react';
import { StyleSheet } from 'react-native';
import type { GroupedMessage } from '../../messaging/messages/messageGroups';
import { pressedBesideKeyboard } from '../../ui/inputs/pressedBesideKeyboard';

interface MessageListProps<Row> {
  /** Oldest first. */
  rows: readonly Row[];
  renderRow: (entry: { item: Row }) => ReactElement;
  /** Stands above the oldest message. */
  header?: ReactElement;
  /** The last row is the newest message: who has read it sees the next one come. */
  isUpToDate: boolean;
  /** The newest message, at the bottom, comes near. */
  onStartReached?: () => void;
  /** The oldest message, at the top, comes near. */
  onEndReached?: () => void;
  /** The list opens on this message and not on the newest one. */
  initialArchiveId?: ArchiveId;
  ref?: Ref<LegendListRef>;
}

/**
 * Messages stand at the bottom and grow upwards: whoever reads the newest one sees the next one come, and nothing
 * that is added above or below moves what somebody reads further up.
 */
export function MessageList<Row extends GroupedMessage>({
  rows,
  renderRow,
  header,
  isUpToDate,
  onStartReached,
  onEndReached,
  initialArchiveId,
  ref,
}: MessageListProps<Row>) {
  const [initialPlace] = useState(() =>
    initialArchiveId ? rows.findIndex(({ message }) => message.archiveId === initialArchiveId) : -1,
  );
  return (
    <LegendList
      ref={ref}
      data={rows}
      keyExtractor={keyOf}
      itemsAreEqual={compareShallow}
      renderItem={renderRow}
      ListHeaderComponent={header}
      estimatedItemSize={ESTIMATED_HEIGHT}
      drawDistance={DRAWN_BEYOND_EDGE}
      alignItemsAtEnd={rows.length > 0}
      maintainVisibleContentPosition
      maintainScrollAtEnd={isUpToDate}
      maintainScrollAtEndThreshold={0.02}
      {...(initialPlace >= 0
        ? { initialScrollIndex: { index: initialPlace, viewPosition: 0.5 } }
        : { initialScrollAtEnd: true })}
      // To the list the top is its start.
      onStartReached={onEndReached}
      onStartReachedThreshold={LOADED_BEYOND_EDGE}
      onEndReached={onStartReached}
      onEndReachedThreshold={LOADED_BEYOND_EDGE}
      recycleItems={false}
      {...pressedBesideKeyboard}
      style={styles.list}
      contentContainerStyle={styles.content}
    />
  );
}

const ESTIMATED_HEIGHT = 100;
const DRAWN_BEYOND_EDGE = 500;
/** In heights of the list. */
const LOADED_BEYOND_EDGE = 2;

const keyOf = ({ message }: GroupedMessage) => message.messageId!;

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: { paddingBottom: 8 },
});
