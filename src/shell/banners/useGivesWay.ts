import { type RefObject, useEffect, useState } from 'react';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { type Banner, whenRead } from './whenRead';

/**
 * Whether a banner that lasts is to let the user see what it covers: it comes back on a screen that has room for it. The
 * component has to be an observer.
 */
export function useGivesWay(banner: RefObject<Banner>, what: unknown): boolean {
  const { isFullBelowHeader } = StoreAwareModel.stores.navigationStore;
  const [isRead, setIsRead] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is new has to be read anew
  useEffect(() => {
    if (isFullBelowHeader) {
      const stop = whenRead(banner, () => setIsRead(true));
      return () => {
        stop();
        setIsRead(false);
      };
    }
  }, [isFullBelowHeader, what]);
  return isRead && isFullBelowHeader;
}
