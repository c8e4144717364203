import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import type { ArchiveId, Id } from 'core-client';
import { compareShallow } from 'mobx';
import { type ReactElement, type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, StyleSheet } from 'react-native';
import type { GroupedMessage } from '../../messaging/messages/messageGroups';
import { pressedBesideKeyboard } from '../../ui/inputs/pressedBesideKeyboard';
import { useOpening } from './useOpening';

interface MessageListProps<Row> {
  /** Oldest first. */
  rows: readonly Row[];
  renderRow: (entry: { item: Row }) => ReactElement;
  /** Stands above the oldest message. */
  header?: ReactElement;
  /** The last row is the conversation's newest message, so that the list scrolls along with new ones. */
  isUpToDate: boolean;
  /** Called when the user comes near the newest loaded message. */
  onNewestReached?: () => void;
  /** Called when the user comes near the oldest loaded message. */
  onOldestReached?: () => void;
  /** Called when the user leaves the last row, and when they are there again. */
  onAtEnd?: (isAtEnd: boolean) => void;
  /** The list opens on this message and not on the newest one. */
  initialArchiveId?: ArchiveId;
  ref?: Ref<LegendListRef>;
}

/**
 * The messages are aligned at the bottom. At the newest message the list scrolls along with new ones; further up, the
 * scroll position stays when messages are added above or below.
 */
export function MessageList<Row extends GroupedMessage>({
  rows,
  renderRow,
  header,
  isUpToDate,
  onNewestReached,
  onOldestReached,
  onAtEnd,
  initialArchiveId,
  ref,
}: MessageListProps<Row>) {
  const list = useRef<LegendListRef>(null);
  useImperativeHandle(ref, () => list.current!);
  const { isDrawn, ...opening } = useOpening(list, rows, initialArchiveId);

  useEffect(() => () => onAtEnd?.(true), [onAtEnd]);
  // No scroll event tells it when the list has opened, or when its last row turns out to be the newest message.
  useEffect(() => {
    if (isDrawn && isUpToDate && list.current) {
      const { distanceFromEnd, scrollLength } = list.current.getState();
      onAtEnd?.(distanceFromEnd <= AT_END * scrollLength);
    }
  }, [isDrawn, isUpToDate, onAtEnd]);

  const oldest = useRef<Id>(undefined);
  useEffect(() => {
    oldest.current = rows[0] && keyOf(rows[0]);
  }, [rows]);
  /**
   * The scroll position is kept relative to these rows. The oldest message is none, since its date disappears when
   * older ones come.
   */
  const isLandmark = (row: Row) => {
    const { end = 0, start = 0 } = list.current?.getState() ?? {};
    return keyOf(row) !== oldest.current || start === end;
  };

  /**
   * The list asks for more before its end is reached, but misses that when a fling outruns the loading. At the very end
   * the user can't scroll on, so the scroll events ask again.
   */
  const followScrolling = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    if (contentOffset.y <= 0) {
      onOldestReached?.();
    }
    const below = contentSize.height - contentOffset.y - layoutMeasurement.height;
    if (below <= 0) {
      onNewestReached?.();
    }
    onAtEnd?.(below <= AT_END * layoutMeasurement.height);
  };
  return (
    <LegendList
      {...opening}
      ref={list}
      data={rows}
      keyExtractor={keyOf}
      itemsAreEqual={compareShallow}
      renderItem={renderRow}
      ListHeaderComponent={header}
      alignItemsAtEnd={rows.length > 0}
      maintainVisibleContentPosition={{ data: true, shouldRestorePosition: isLandmark }}
      maintainScrollAtEnd={isUpToDate}
      maintainScrollAtEndThreshold={AT_END}
      onStartReached={onOldestReached}
      onStartReachedThreshold={LOADED_BEYOND_EDGE}
      onEndReached={onNewestReached}
      onEndReachedThreshold={LOADED_BEYOND_EDGE}
      onScroll={followScrolling}
      recycleItems={false}
      {...pressedBesideKeyboard}
      style={styles.list}
      contentContainerStyle={styles.content}
    />
  );
}

/** As multiples of the list's height. */
const LOADED_BEYOND_EDGE = 2;
const AT_END = 0.02;

const keyOf = ({ message }: GroupedMessage) => message.messageId!;

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: { paddingBottom: 8 },
});
