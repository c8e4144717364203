import { compareShallow } from 'mobx';
import {
  memo,
  type ReactElement,
  type Ref,
  startTransition,
  type UIEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import type { GroupedMessage } from '../../messaging/messages/messageGroups';
import type { MessageListProps } from './MessageList';

/** How high a row is at least: with the space above a group, and within one. */
const LEAST_HEIGHTS = { first: 100, other: 40 };
const DRAWN_AT_ONCE = 4;
/** Older and newer messages are drawn, and asked for, when this many heights of the list are left. */
const AHEAD = 2;
/** Whoever stands that near to the newest message sees the next one come. */
const AT_END = 14;

/**
 * The browser's form of the list: a box that grows upwards by itself. So the newest messages are seen before anything
 * is measured, and older ones, which are drawn a few at a time, move nothing.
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
  const box = useRef<HTMLElement>(null);
  const initialRow = useRef<HTMLDivElement>(null);
  useImperativeHandle(ref, () => ({ scrollToEnd: () => box.current?.scrollTo(0, 0) }));

  /** Some more are drawn above it, also when they come only now. */
  const [mark, setMark] = useState(() => {
    const place = rows.findIndex(({ message }) => message.archiveId === initialArchiveId);
    return keyAt(rows, startOfScreen(place < 0 ? rows : rows.slice(0, place)) + DRAWN_AT_ONCE);
  });
  const place = rows.findIndex((row) => keyOf(row) === mark);
  const start = Math.max(0, place < 0 ? startOfScreen(rows) : place - DRAWN_AT_ONCE);

  /** How far the list is scrolled: 0 at its end, and less above it. */
  const offset = useRef(0);
  const stayAhead = () => {
    const { clientHeight, scrollHeight } = box.current!;
    const near = AHEAD * clientHeight;
    if (scrollHeight - clientHeight + offset.current < near) {
      if (start > 0) {
        startTransition(() => setMark(keyAt(rows, start)));
      } else {
        onEndReached?.();
      }
    }
    if (!isUpToDate && -offset.current < near) {
      onStartReached?.();
    }
  };
  const handleScroll = ({ currentTarget }: UIEvent) => {
    if (!isUpToDate && currentTarget.scrollTop === 0) {
      // At its very end the box would follow the messages that come below.
      currentTarget.scrollTop = -1;
    }
    offset.current = currentTarget.scrollTop;
    stayAhead();
  };

  useLayoutEffect(() => {
    initialRow.current?.firstElementChild?.scrollIntoView({ block: 'center' });
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it is due with each change of the messages
  useLayoutEffect(() => {
    if (isUpToDate && offset.current < 0 && offset.current > -AT_END) {
      box.current!.scrollTo(0, 0);
    }
    // With the frame, which lays out the list anyway.
    const frame = requestAnimationFrame(stayAhead);
    return () => cancelAnimationFrame(frame);
  }, [rows, start, isUpToDate]);

  return (
    <View ref={box as never} {...{ onScroll: handleScroll }} style={styles.box}>
      <View style={styles.content}>
        {start === 0 && header}
        {rows.slice(start).map((row) => (
          <MessageRow
            key={keyOf(row)}
            row={row}
            renderRow={renderRow as MessageRowProps['renderRow']}
            ref={row.message.archiveId === initialArchiveId ? initialRow : undefined}
          />
        ))}
      </View>
    </View>
  );
}

/** Where the rows begin that fill a screen up to the last one. */
function startOfScreen(rows: readonly GroupedMessage[]): number {
  let place = rows.length;
  for (let height = 0; place > 0 && height < window.innerHeight; place--) {
    height += rows[place - 1]!.firstInGroup ? LEAST_HEIGHTS.first : LEAST_HEIGHTS.other;
  }
  return place;
}

const keyOf = ({ message }: GroupedMessage) => message.messageId!;

const keyAt = (rows: readonly GroupedMessage[], place: number) => {
  const row = rows[Math.min(place, rows.length - 1)];
  return row && keyOf(row);
};

interface MessageRowProps {
  row: GroupedMessage;
  renderRow: (entry: { item: GroupedMessage }) => ReactElement;
  ref: Ref<HTMLDivElement> | undefined;
}

const MessageRow = memo(
  ({ row, renderRow, ref }: MessageRowProps) => (
    // Without a box of its own, the browser holds on to what stands in the row.
    <div ref={ref} style={{ display: 'contents' }}>
      {renderRow({ item: row })}
    </div>
  ),
  (former, next) => former.renderRow === next.renderRow && compareShallow(former.row, next.row),
);

const styles = StyleSheet.create({
  box: { flex: 1, flexDirection: 'column-reverse', overflowY: 'auto' } as ViewStyle,
  content: { paddingBottom: 8 },
});
