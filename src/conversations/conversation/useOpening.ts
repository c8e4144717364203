import type { LegendListRef } from '@legendapp/list/react-native';
import type { ArchiveId } from 'core-client';
import { type RefObject, startTransition, useEffect, useLayoutEffect, useState } from 'react';
import { Platform, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { whenDrawn } from '../../app/events/whenDrawn';
import type { GroupedMessage } from '../../messaging/messages/messageGroups';

const ESTIMATED_HEIGHT = 100;
/** What the list usually leaves room for. */
const HEADER_AND_COMPOSER = 146;
const DRAWN_BEYOND_EDGE = 500;

/**
 * How a list of messages opens: on the message with that archive id, or else at the end. What is visible is drawn
 * first, then also what lies beyond the edges. Yields the list's props for it, and whether the visible part is there.
 */
export function useOpening(
  list: RefObject<LegendListRef | null>,
  rows: readonly GroupedMessage[],
  archiveId: ArchiveId | undefined,
) {
  const [place] = useState(() =>
    archiveId ? rows.findIndex(({ message }) => message.archiveId === archiveId) : -1,
  );
  const isAtEnd = place < 0;
  useLayoutEffect(() => {
    if (Platform.OS === 'web' && isAtEnd) {
      const frame = requestAnimationFrame(() => list.current && showIfReady(list.current));
      return () => cancelAnimationFrame(frame);
    }
    return undefined;
  }, [isAtEnd, list]);

  const [drawn, setDrawn] = useState<'nothing' | 'visible' | 'wider'>('nothing');
  useEffect(() => {
    if (drawn === 'visible') {
      setDrawn('wider');
    }
  }, [drawn]);
  const onLoad = async () => {
    await whenDrawn();
    startTransition(() => setDrawn('visible'));
  };

  const { height, width } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  return {
    isDrawn: drawn !== 'nothing',
    onLoad,
    drawDistance: drawn === 'nothing' ? 0 : DRAWN_BEYOND_EDGE,
    // Makes the list recalculate its rows. It remembers their heights only for the version with which it begins.
    dataVersion: Number(drawn === 'visible'),
    estimatedItemSize: ESTIMATED_HEIGHT,
    // Row heights are cached by this width. By the height it is decided which rows are drawn first.
    estimatedListSize: { width, height: height - HEADER_AND_COMPOSER - top - bottom },
    ...(isAtEnd ? { initialScrollAtEnd: true } : { initialScrollIndex: { index: place, viewPosition: 0.5 } }),
  };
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
