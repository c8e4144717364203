import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import type { ArchiveId, Id } from 'core-client';
import { compareShallow } from 'mobx';
import {
  type ReactElement,
  type Ref,
  startTransition,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  StyleSheet,
  useWindowDimensions,
} from 'react-native';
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
  onNewestReached?: () => void;
  /** The oldest message, at the top, comes near. */
  onOldestReached?: () => void;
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
  onNewestReached,
  onOldestReached,
  initialArchiveId,
  ref,
}: MessageListProps<Row>) {
  const [initialPlace] = useState(() =>
    initialArchiveId ? rows.findIndex(({ message }) => message.archiveId === initialArchiveId) : -1,
  );
  const list = useRef<LegendListRef>(null);
  useImperativeHandle(ref, () => list.current!);

  const window = useWindowDimensions();
  // First what is seen, then what lies beyond it.
  const [isShown, setIsShown] = useState(false);
  const drawDistance = isShown ? DRAWN_BEYOND_EDGE : 0;

  const oldest = useRef<Id>(undefined);
  useEffect(() => {
    oldest.current = rows[0] && keyOf(rows[0]);
  }, [rows]);
  /** The oldest message loses the day over it when older ones come: the list stays where the others are. */
  const isLandmark = (row: Row) => {
    const { end = 0, start = 0 } = list.current?.getState() ?? {};
    return keyOf(row) !== oldest.current || start === end;
  };

  /**
   * The list asks for more before its end comes near, but it can miss that in a fling that outruns the loading. Whoever
   * stands at the very end can't scroll on to ask again.
   */
  const askAtEnds = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    if (contentOffset.y <= 0) {
      onOldestReached?.();
    }
    if (contentOffset.y + layoutMeasurement.height >= contentSize.height) {
      onNewestReached?.();
    }
  };
  return (
    <LegendList
      ref={list}
      data={rows}
      keyExtractor={keyOf}
      itemsAreEqual={compareShallow}
      renderItem={renderRow}
      ListHeaderComponent={header}
      estimatedItemSize={ESTIMATED_HEIGHT}
      // By its width it finds the heights of the messages that were seen before.
      estimatedListSize={window}
      drawDistance={drawDistance}
      // Makes it look again.
      dataVersion={drawDistance}
      alignItemsAtEnd={rows.length > 0}
      maintainVisibleContentPosition={{ data: true, shouldRestorePosition: isLandmark }}
      maintainScrollAtEnd={isUpToDate}
      maintainScrollAtEndThreshold={0.02}
      {...(initialPlace >= 0
        ? { initialScrollIndex: { index: initialPlace, viewPosition: 0.5 } }
        : { initialScrollAtEnd: true })}
      onStartReached={onOldestReached}
      onStartReachedThreshold={LOADED_BEYOND_EDGE}
      onEndReached={onNewestReached}
      onEndReachedThreshold={LOADED_BEYOND_EDGE}
      onLoad={() => startTransition(() => setIsShown(true))}
      onScroll={askAtEnds}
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
