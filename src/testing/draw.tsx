import { act, configure, render } from '@testing-library/react-native';
import type { ReactElement, ReactNode } from 'react';
import { IntlProvider } from 'react-intl';
import { Text } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { REACTION_MS } from '../ui/taps/reaction';

// The first rendering of a file takes long on a busy machine.
configure({ asyncUtilTimeout: 5000 });

/** A phone with a notch and a home indicator. */
const screen = {
  frame: { x: 0, y: 0, width: 375, height: 812 },
  insets: { top: 47, bottom: 34, left: 0, right: 0 },
};

function Surroundings({ children }: { children: ReactNode }) {
  return (
    <IntlProvider locale="en" textComponent={Text}>
      <SafeAreaProvider initialMetrics={screen}>{children}</SafeAreaProvider>
    </IntlProvider>
  );
}

/** Renders a component with everything around it that it needs in the app: texts, and a phone's screen. */
export const draw = (element: ReactElement) => render(element, { wrapper: Surroundings });

/** Gives the user the time to see what has just come. A tap that comes sooner isn't meant for it. */
export const see = () => act(() => new Promise<void>((resolve) => setTimeout(resolve, REACTION_MS)));
