import { useEffect, useState } from 'react';
import { View, type ViewProps } from 'react-native';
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
