import { useContext, useLayoutEffect, useRef } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { followFocus } from '../../platform/device/focus';
import { letTestsWait, touchBegan } from '../../platform/device/touch';
import { AppearingContext } from './Appearing';
import { RowContext } from './MovingRows';
import { REACTION_MS } from './reaction';

type Press = (event: GestureResponderEvent) => unknown;

/** What a button does. */
export interface Presses {
  onPress?: Press;
  onLongPress?: Press;
}

/**
 * Whoever taps has seen what was there a quarter of a second before. So a tap belongs to what stood under the finger
 * then: a row that has moved since gets it, and what has only just come can't have been meant. A double tap is one tap.
 * Everything else takes taps at once, and so does all that a screen reader or a keyboard presses.
 *
 * `isKey`: it is meant to be pressed quickly, many times.
 */
export function useTap({ onPress, onLongPress }: Presses, isKey = false): Presses {
  const surroundings = useContext(AppearingContext);
  const place = useContext(RowContext);
  const presses = useRef<Presses>({});
  presses.current = { onPress, onLongPress };
  useLayoutEffect(() => place?.orders.keep(place.id, presses), [place]);
  const lastTap = useRef(-Infinity);

  const meant =
    (kind: keyof Presses): Press =>
    (event) => {
      followFocus(event);
      const began = touchBegan(event);
      if (began === undefined) {
        return presses.current[kind]?.(event);
      }
      const canBeDouble = kind === 'onPress' && !isKey;
      // What changes while the finger is down wasn't meant either.
      const isSoonAfter = (time: number) => Math.abs(began - time) < REACTION_MS;
      if (isSoonAfter(surroundings.since) || (canBeDouble && isSoonAfter(lastTap.current))) {
        return;
      }
      if (canBeDouble) {
        lastTap.current = performance.now();
        letTestsWait(event.currentTarget, REACTION_MS);
      }
      const button = place ? place.orders.findMeant(place.id, presses, began) : presses;
      return button?.current[kind]?.(event);
    };
  return { onPress: onPress && meant('onPress'), onLongPress: onLongPress && meant('onLongPress') };
}
