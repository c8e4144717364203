import { type ReactNode, useEffect, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { screenReader } from '../../platform/device/screenReader';

/** A finger that is on its way can't be held back sooner. */
const UNSEEN_MS = 500;

interface Sight {
  /** What is shown, and where: each change has to be seen anew. */
  shows: string;
  /** The user has asked for what it shows now, and may tap at once. */
  isExpected?: boolean;
}

/** Whether it has just come or changed, so that a tap on it was meant for what was there before. */
export function useUnseen({ shows, isExpected = false }: Sight): false | 'new' | 'changed' {
  const [sight, setSight] = useState<{ shows: string; unseen: false | 'new' | 'changed' }>({
    shows,
    unseen: !isExpected && 'new',
  });
  if (sight.shows !== shows) {
    setSight({ shows, unseen: !isExpected && 'changed' });
  }
  useEffect(() => {
    const timer = setTimeout(() => setSight({ shows, unseen: false }), UNSEEN_MS);
    return () => clearTimeout(timer);
  }, [shows]);
  return !screenReader.touches && sight.unseen;
}

interface TapGuardProps extends Sight {
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/**
 * Stands around what comes without the user's doing. At first a tap goes through it to what lies below, and is dropped
 * after a change. What presses without touching the screen isn't held up.
 */
export function TapGuard({ children, style, ...sight }: TapGuardProps) {
  const unseen = useUnseen(sight);
  return (
    <View style={style} pointerEvents={unseen ? (unseen === 'new' ? 'none' : 'box-only') : undefined}>
      {children}
    </View>
  );
}
