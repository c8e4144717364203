import { type ComponentRef, useLayoutEffect, useRef } from 'react';
import type { View } from 'react-native';
import { Model, observed } from '../../app/state/model';

/** Where in the window a view is that the user needs. */
interface Place {
  top: number;
  bottom: number;
}

class KeptInSight extends Model {
  @observed accessor place: Place | undefined;
}

/** The field in which the user searches or writes, or the number that is dialled. Banners leave it free. */
export const keptInSight = new KeptInSight();

/** For the view that has to stay in sight. */
export function useKeptInSight(isNeeded = true) {
  const view = useRef<ComponentRef<typeof View>>(null);
  useLayoutEffect(() => {
    if (!isNeeded) {
      return;
    }
    let place: Place | undefined;
    let isOver = false;
    view.current?.measureInWindow((_x, top, _width, height) => {
      if (!isOver) {
        place = { top, bottom: top + height };
        keptInSight.place = place;
      }
    });
    return () => {
      isOver = true;
      // Another one may have taken its place.
      if (keptInSight.place === place) {
        keptInSight.place = undefined;
      }
    };
  }, [isNeeded]);
  return view;
}
