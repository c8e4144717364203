import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { screenReader } from '../../platform/device/screenReader';

/** A finger that is on its way can't be held back sooner. */
const UNSEEN_MS = 500;

interface Sight {
  /** What is shown, and where: each change has to be seen anew. */
  shows: string;
  /** The user has opened what it shows at first, and may tap at once. */
  isOpenedByUser?: boolean;
}

/** Whether it has just come or changed, so that a tap on it was meant for what was there before. */
function useUnseen({ shows, isOpenedByUser = false }: Sight): false | 'new' | 'changed' {
  const [sight, setSight] = useState<{ shows: string; unseen: false | 'new' | 'changed' }>({
    shows,
    unseen: !isOpenedByUser && 'new',
  });
  if (sight.shows !== shows) {
    setSight({ shows, unseen: 'changed' });
  }
  const { unseen } = sight;
  useEffect(() => {
    if (unseen) {
      const timer = setTimeout(() => setSight({ shows, unseen: false }), UNSEEN_MS);
      return () => clearTimeout(timer);
    }
  }, [shows, unseen]);
  return !screenReader.touches && unseen;
}

/** How often something has moved, which `hasMoved` tells of two drawings. Not every change is one. */
export function useMoves<Shown>(shown: Shown, hasMoved: (former: Shown, now: Shown) => boolean): string {
  const drawn = useRef({ shown, moves: 0 });
  const { current: former } = drawn;
  drawn.current = { shown, moves: former.moves + Number(hasMoved(former.shown, shown)) };
  return String(drawn.current.moves);
}

type TapGuardProps = Sight & ViewProps;

/**
 * Stands around what comes without the user's doing. At first a tap goes through it to what lies below, and is dropped
 * after a change. What presses without touching the screen isn't held up.
 */
export function TapGuard({ shows, isOpenedByUser, pointerEvents, ...view }: TapGuardProps) {
  const unseen = useUnseen({ shows, isOpenedByUser });
  const ignored = unseen === 'new' ? 'none' : 'box-only';
  return <View {...view} pointerEvents={unseen ? ignored : pointerEvents} />;
}

/**
 * The style for the content of a list, which can be scrolled meanwhile: it drops taps after a row has given its place
 * to another one. `isHeld` says that the rows stay where they are, whatever comes above them.
 */
export function useRowGuard(keys: readonly string[], isHeld = false): ViewStyle | undefined {
  const moves = useMoves(keys, (former, now) => !isHeld && former.some((key, place) => key !== now[place]));
  return useUnseen({ shows: moves, isOpenedByUser: true }) ? styles.untouched : undefined;
}

const styles = StyleSheet.create({ untouched: { pointerEvents: 'box-only' } });
