import { useEffect, useState } from 'react';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

/** How long a banner is there to be read. */
export const BANNER_SHOWN_MS = 5000;

/**
 * Whether a banner that lasts is to let the user see what it covers: it comes back on a screen that has room for it. The
 * component has to be an observer.
 */
export function useGivesWay(what: unknown): boolean {
  const { isFullBelowHeader } = StoreAwareModel.stores.navigationStore;
  const [isRead, setIsRead] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is new has to be read anew
  useEffect(() => {
    if (isFullBelowHeader) {
      const timer = setTimeout(() => setIsRead(true), BANNER_SHOWN_MS);
      return () => {
        clearTimeout(timer);
        setIsRead(false);
      };
    }
  }, [isFullBelowHeader, what]);
  return isRead && isFullBelowHeader;
}
