import { createContext, type ReactNode, useContext, useState } from 'react';
import { TapGuard } from '../screens/TapGuard';

const NONE: ReadonlyMap<string, number> = new Map();
/** How often each row has moved. */
const RowMoves = createContext(NONE);

interface RowGuardProps {
  /** Of the rows as they stand. */
  keys: readonly string[];
  /** The rows on screen stay where they are, whatever comes above them. */
  isHeld?: boolean;
  children: ReactNode;
}

/** Stands around a list whose rows move by themselves: a tap on one that has just moved was meant for another. */
export function RowGuard({ keys, isHeld = false, children }: RowGuardProps) {
  const [{ drawn, moves }, setRows] = useState({ drawn: keys, moves: NONE });
  if (keys.length !== drawn.length || keys.some((key, place) => key !== drawn[place])) {
    const moved = keys.filter((key, place) => !isHeld && place < drawn.length && key !== drawn[place]);
    const counted = moved.map((key) => [key, (moves.get(key) ?? 0) + 1] as const);
    setRows({ drawn: keys, moves: moved.length ? new Map([...moves, ...counted]) : moves });
  }
  return <RowMoves value={moves}>{children}</RowMoves>;
}

/** Each row waits for itself, so that others which go on moving don't hold it up. */
export function GuardedRow({ id, children }: { id: string; children: ReactNode }) {
  const moves = useContext(RowMoves).get(id) ?? 0;
  return (
    <TapGuard shows={String(moves)} isOpenedByUser={moves === 0}>
      {children}
    </TapGuard>
  );
}
