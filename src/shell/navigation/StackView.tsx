import type { ReactElement } from 'react';
import { StyleSheet } from 'react-native';
import { ScreenStack, ScreenStackItem, type StackAnimationTypes } from 'react-native-screens';
import { Palette } from '../../ui/tokens/Palette';
import type { PassingParams } from './RouteParams';
import type { StackRoute } from './StackState';

export interface StackViewProps {
  routes: readonly StackRoute[];
  renderScreen: (route: StackRoute) => ReactElement;
  /** The screen has come in, or has come out from under another one. */
  onShown: (key: string) => void;
  /** The user has swiped the screen away. */
  onSwipedAway: (key: string) => void;
}

const animations: Record<NonNullable<PassingParams['transition']>, StackAnimationTypes> = {
  modal: 'slide_from_bottom',
  'slide-to-left': 'slide_from_right',
  'slide-to-right': 'slide_from_left',
};

/**
 * Draws a stack of screens with the phone's own transitions and back gesture. What is covered stays as it was left
 * and is not redrawn until it is on top again.
 */
export function StackView({ routes, renderScreen, onShown, onSwipedAway }: StackViewProps) {
  return (
    <ScreenStack style={styles.fill}>
      {routes.map((route) => (
        <ScreenStackItem
          key={route.key}
          screenId={route.key}
          activityState={2}
          freezeOnBlur
          shouldFreeze={route !== routes.at(-1)}
          stackAnimation={transitionOf(route)}
          headerConfig={{ hidden: true }}
          style={StyleSheet.absoluteFill}
          contentStyle={styles.card}
          onAppear={() => onShown(route.key)}
          onDismissed={() => onSwipedAway(route.key)}
        >
          {renderScreen(route)}
        </ScreenStackItem>
      ))}
    </ScreenStack>
  );
}

function transitionOf({ params }: StackRoute): StackAnimationTypes {
  const transition = params && 'transition' in params ? params.transition : undefined;
  return transition ? animations[transition] : 'default';
}

const styles = StyleSheet.create({ fill: { flex: 1 }, card: { flex: 1, backgroundColor: Palette.White } });
