import { type ComponentRef, useLayoutEffect, useRef } from 'react';
import type { View } from 'react-native';
import { Model, observed } from '../../app/state/model';

type DrawnView = ComponentRef<typeof View>;

class KeptInSight extends Model {
  @observed accessor view: DrawnView | null = null;
}

/** What the user can't do without, such as the field in which they write. Banners leave it free. */
export const keptInSight = new KeptInSight();

/** For the view that has to stay in sight. */
export function useKeptInSight(isNeeded = true) {
  const ref = useRef<DrawnView>(null);
  useLayoutEffect(() => {
    if (!isNeeded) {
      return;
    }
    const view = ref.current;
    keptInSight.view = view;
    return () => {
      // Another one may have taken its place.
      if (keptInSight.view === view) {
        keptInSight.view = null;
      }
    };
  }, [isNeeded]);
  return ref;
}
