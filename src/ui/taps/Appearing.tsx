import { type ComponentRef, createContext, useContext, useLayoutEffect, useRef, useState } from 'react';
import { View, type ViewProps } from 'react-native';
import { letTestsWait } from '../../platform/device/touch';
import { REACTION_MS } from './reaction';

/** Since when the user sees what surrounds a button as it is now. */
export const AppearingContext = createContext({ since: -Infinity });

interface AppearingProps extends ViewProps {
  /** Where its content can change, or move, without new buttons: each change has to be seen anew. */
  shows?: string | number;
}

/**
 * Stands around what comes at once, such as a screen, a dialog, or buttons that take the place of others. A covered
 * screen that is uncovered comes anew.
 */
export function Appearing({ shows, ...view }: AppearingProps) {
  const around = useContext(AppearingContext);
  const [appearance] = useState(() => ({
    ownSince: -Infinity,
    get since() {
      return Math.max(this.ownSince, around.since);
    },
  }));
  const area = useRef<ComponentRef<typeof View>>(null);
  // Runs again when the screen is uncovered.
  // biome-ignore lint/correctness/useExhaustiveDependencies: each change counts
  useLayoutEffect(() => {
    appearance.ownSince = performance.now();
    letTestsWait(area.current, REACTION_MS);
  }, [appearance, shows]);
  return (
    <AppearingContext value={appearance}>
      <View ref={area} {...view} />
    </AppearingContext>
  );
}
