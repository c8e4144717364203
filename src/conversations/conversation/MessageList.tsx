import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import type { ArchiveId, Id } from 'core-client';
import { compareShallow } from 'mobx';
import {
  type ReactElement,
  type Ref,
  startTransition,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Platform,
  StyleSheet,
  useWindowDimensions,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { whenDrawn } from '../../app/events/whenDrawn';
import type { GroupedMessage } from '../../messaging/messages/messageGroups';
import { pressedBesideKeyboard } from '../../ui/inputs/pressedBesideKeyboard';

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
  const [initialPlace] = useState(() =>
    initialArchiveId ? rows.findIndex(({ message }) => message.archiveId === initialArchiveId) : -1,
  );
  const list = useRef<LegendListRef>(null);
  useImperativeHandle(ref, () => list.current!);

  useLayoutEffect(() => {
    if (Platform.OS === 'web' && initialPlace < 0) {
      const frame = requestAnimationFrame(() => list.current && showIfReady(list.current));
      return () => cancelAnimationFrame(frame);
    }
    return undefined;
  }, [initialPlace]);

  useEffect(() => () => onAtEnd?.(true), [onAtEnd]);

  const window = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  // First only what is visible is drawn, then also what lies beyond the edges.
  const [isShown, setIsShown] = useState(false);
  const drawDistance = isShown ? DRAWN_BEYOND_EDGE : 0;
  const [isWider, setIsWider] = useState(false);
  useEffect(() => setIsWider(isShown), [isShown]);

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
  const onLoad = async () => {
    await whenDrawn();
    if (list.current) {
      const { distanceFromEnd, scrollLength } = list.current.getState();
      onAtEnd?.(distanceFromEnd <= AT_END * scrollLength);
    }
    startTransition(() => setIsShown(true));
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
      // Row heights are cached by this width. By the height it is decided which rows are drawn first.
      estimatedListSize={{ width: window.width, height: window.height - HEADER_AND_COMPOSER - top - bottom }}
      drawDistance={drawDistance}
      // Makes the list recalculate its rows. It remembers their heights only for the version with which it begins.
      dataVersion={Number(isShown && !isWider)}
      alignItemsAtEnd={rows.length > 0}
      maintainVisibleContentPosition={{ data: true, shouldRestorePosition: isLandmark }}
      maintainScrollAtEnd={isUpToDate}
      maintainScrollAtEndThreshold={AT_END}
      {...(initialPlace >= 0
        ? { initialScrollIndex: { index: initialPlace, viewPosition: 0.5 } }
        : { initialScrollAtEnd: true })}
      onStartReached={onOldestReached}
      onStartReachedThreshold={LOADED_BEYOND_EDGE}
      onEndReached={onNewestReached}
      onEndReachedThreshold={LOADED_BEYOND_EDGE}
      onLoad={onLoad}
      onScroll={followScrolling}
      recycleItems={false}
      {...pressedBesideKeyboard}
      style={styles.list}
      contentContainerStyle={styles.content}
    />
  );
}

/**
 * The list stays hidden until it has waited two frames for its scrolling to the end. In the browser it is there before
 * the first one, and scrolling it once more shows it at once.
 */
function showIfReady(list: LegendListRef): void {
  const { distanceFromEnd, end, sizeAtIndex, start } = list.getState();
  let isMeasured = end >= 0;
  for (let place = start; place <= end; place++) {
    isMeasured &&= sizeAtIndex(place) !== undefined;
  }
  if (isMeasured && distanceFromEnd < 1) {
    list.scrollToEnd({ animated: false });
  }
}

const ESTIMATED_HEIGHT = 100;
/** What the list usually leaves room for. */
const HEADER_AND_COMPOSER = 146;
const DRAWN_BEYOND_EDGE = 500;
/** As multiples of the list's height. */
const LOADED_BEYOND_EDGE = 2;
const AT_END = 0.02;

const keyOf = ({ message }: GroupedMessage) => message.messageId!;

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: { paddingBottom: 8 },
});
