import { useEffect, useState } from 'react';

const REST_MS = 2000;

/**
 * The rows as they are to be drawn. Those that have just moved rest before others move them again, so that a list in
 * which much happens can be tapped. What is gone goes at once. `isHeld`: the list itself keeps them where they are.
 */
export function useRestingRows<Row>(rows: readonly Row[], isHeld: boolean): readonly Row[] {
  const [{ drawn, areResting }, setDrawn] = useState({ drawn: rows, areResting: false });
  const haveMoved = drawn.some((row, place) => row !== rows[place]);
  const canWait = haveMoved && areResting && !isHeld && new Set([...rows, ...drawn]).size === rows.length;
  if (!canWait && (haveMoved || rows.length !== drawn.length)) {
    setDrawn({ drawn: rows, areResting: areResting || haveMoved });
  }
  useEffect(() => {
    if (areResting) {
      const timer = setTimeout(() => setDrawn({ drawn, areResting: false }), REST_MS);
      return () => clearTimeout(timer);
    }
  }, [drawn, areResting]);
  return canWait ? drawn : rows;
}
