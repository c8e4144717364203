import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { View } from 'react-native';
import { screenReader } from '../../platform/device/screenReader';
import { UNSEEN_MS } from '../screens/TapGuard';

const NONE: ReadonlySet<string> = new Set();
const MovedRows = createContext(NONE);

interface RowGuardProps {
  /** Of the rows as they stand. */
  keys: readonly string[];
  /** The rows on screen stay where they are, whatever comes above them. */
  isHeld?: boolean;
  children: ReactNode;
}

/** Stands around a list whose rows move by themselves: a tap on one that has just moved was meant for another. */
export function RowGuard({ keys, isHeld = false, children }: RowGuardProps) {
  const [{ drawn, moved }, setRows] = useState({ drawn: keys, moved: NONE });
  if (keys.length !== drawn.length || keys.some((key, place) => key !== drawn[place])) {
    const moving = keys.filter((key, place) => !isHeld && place < drawn.length && key !== drawn[place]);
    setRows({ drawn: keys, moved: moving.length ? new Set([...moved, ...moving]) : moved });
  }
  useEffect(() => {
    if (moved.size > 0) {
      const timer = setTimeout(() => setRows((rows) => ({ ...rows, moved: NONE })), UNSEEN_MS);
      return () => clearTimeout(timer);
    }
  }, [moved]);
  return <MovedRows value={moved}>{children}</MovedRows>;
}

/** The list can be scrolled there meanwhile. */
export function GuardedRow({ id, children }: { id: string; children: ReactNode }) {
  const isGuarded = useContext(MovedRows).has(id) && !screenReader.touches;
  return <View pointerEvents={isGuarded ? 'box-only' : 'auto'}>{children}</View>;
}
