import { startTransition, useEffect, useState } from 'react';
import { whenDrawn } from '../../app/events/whenDrawn';

/** Whether the screen has been drawn: what the user doesn't see at first can wait, and would delay the rest. */
export function useLaterFrame(): boolean {
  const [isLater, setIsLater] = useState(false);
  useEffect(() => {
    whenDrawn().then(() => startTransition(() => setIsLater(true)));
  }, []);
  return isLater;
}
