import { useEffect, useRef, useState } from 'react';
import { followWork, isWork, showWork } from './work';

type Press<Event> = ((event: Event) => unknown) | null | undefined;

/**
 * When `onPress` yields a promise, the control is at work until that settles: it takes no further press meanwhile, and
 * has to show it once `isAtWork` is set. What goes on when the control has disappeared is shown by `WorkLine`.
 */
export function useWork<Event>(onPress: Press<Event>) {
  const [isAtWork, setIsAtWork] = useState(false);
  const work = useRef<unknown>(undefined);
  useEffect(() => () => showWork(work.current), []);

  const press = (event: Event): void => {
    if (work.current) {
      return;
    }
    const result = onPress?.(event);
    if (isWork(result)) {
      work.current = result;
      followWork(result, setIsAtWork).finally(() => {
        work.current = undefined;
      });
    }
  };
  return { isAtWork, press: onPress ? press : undefined };
}
