import { type ComponentRef, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { View, type ViewProps } from 'react-native';
import { hasFocus } from '../../platform/device/focus';
import { screenReader } from '../../platform/device/screenReader';
import { startAtTitle } from '../focus/useScreenTitle';
import { REACTION_MS } from './reaction';

interface OverlayProps extends ViewProps {
  /** What it shows, and where: each change has to be seen anew. */
  shows: string;
  ref?: RefObject<ComponentRef<typeof View> | null>;
}

/**
 * Stands around what comes over a screen by itself. Taps go through it until the user can have seen it. Whoever is on it
 * with their keyboard when it goes is led back to the screen.
 */
export function Overlay({ shows, pointerEvents, ref, ...view }: OverlayProps) {
  const [seen, setSeen] = useState<string>();
  useEffect(() => {
    const timer = setTimeout(() => setSeen(shows), REACTION_MS);
    return () => clearTimeout(timer);
  }, [shows]);

  const own = useRef<ComponentRef<typeof View>>(null);
  const area = ref ?? own;
  useLayoutEffect(
    () => () => {
      if (hasFocus(area.current)) {
        setTimeout(startAtTitle);
      }
    },
    [area],
  );
  return (
    <View
      ref={area}
      {...view}
      pointerEvents={seen === shows || screenReader.touches ? pointerEvents : 'none'}
    />
  );
}
