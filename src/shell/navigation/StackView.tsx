import { type ReactElement, useCallback, useEffect, useState } from 'react';
import { Platform, StyleSheet } from 'react-native';
import { ScreenStack, ScreenStackItem, type StackAnimationTypes } from 'react-native-screens';
import { goBackBySwipe } from '../../platform/device/backButton';
import { useKeptPlace } from '../../ui/focus/useKeptPlace';
import { CoveredScreenContext } from '../../ui/screens/CoveredScreenContext';
import { Palette } from '../../ui/tokens/Palette';
import { Freeze } from './Freeze';
import type { PassingParams } from './RouteParams';
import { isPassedBy } from './rootRouter';
import { routeRecord } from './routeTable';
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
export function StackView({ routes, onShown, ...view }: StackViewProps) {
  const top = routes.at(-1)!;
  const [shownKey, setShownKey] = useState(top.key);
  const tellShown = (key: string) => {
    setShownKey(key);
    onShown(key);
  };
  // A swipe uncovers what lies below, so what it must not lead to is there only until it is covered.
  const isDrawn = (route: StackRoute, place: number) =>
    place === 0 || !isPassedBy(route, routes) || (routes[place + 1] === top && shownKey !== top.key);
  return (
    <ScreenStack style={styles.fill}>
      {routes.filter(isDrawn).map((route) => (
        <StackItem
          key={route.key}
          route={route}
          isCovered={route !== top}
          hasComeIn={route.key === shownKey}
          onShown={tellShown}
          {...view}
        />
      ))}
    </ScreenStack>
  );
}

interface StackItemProps extends Omit<StackViewProps, 'routes'> {
  route: StackRoute;
  isCovered: boolean;
  hasComeIn: boolean;
}

function StackItem({ route, isCovered, hasComeIn, renderScreen, onShown, onSwipedAway }: StackItemProps) {
  const { isAway, onWillAppear } = useWindowPlace(isCovered);
  const { asksOnLeaving, isForm, tab } = routeRecord(route.routeName) ?? {};
  // Whoever has pressed a tab of the main bar stays there.
  useKeptPlace(!hasComeIn, tab === undefined);
  const isFrozen = useFrozenAfterRedraw(isCovered || isAway);
  return (
    <Freeze isFrozen={isFrozen}>
      <ScreenStackItem
        screenId={route.key}
        activityState={2}
        stackAnimation={transitionOf(route)}
        headerConfig={{ hidden: true }}
        style={StyleSheet.absoluteFill}
        contentStyle={styles.card}
        onWillAppear={onWillAppear}
        onAppear={() => onShown(route.key)}
        onDismissed={() => onSwipedAway(route.key)}
        preventNativeDismiss={asksOnLeaving}
        onNativeDismissCancelled={goBackBySwipe}
        // Only from the edge: from iOS 26 on it can begin anywhere, also where somebody drags over a text.
        fullScreenSwipeEnabled={asksOnLeaving || isForm ? false : undefined}
      >
        <CoveredScreenContext value={isCovered}>{renderScreen(route)}</CoveredScreenContext>
      </ScreenStackItem>
    </Freeze>
  );
}

/** A covered screen is redrawn once more, so that its dialogs go. An uncovered one is there at once. */
function useFrozenAfterRedraw(shouldFreeze: boolean): boolean {
  const [isDue, setIsDue] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsDue(shouldFreeze));
    return () => clearTimeout(timer);
  }, [shouldFreeze]);
  return shouldFreeze && isDue;
}

/** A screen that is covered and uncovered within one frame doesn't tell that it appears. */
const LONGEST_WAY_BACK_MS = 300;

/**
 * Android takes a covered screen out of its window, and puts it back only after the redraw that uncovers it. A list
 * that is redrawn before that loses its place.
 */
function useWindowPlace(isCovered: boolean) {
  const [isAway, setIsAway] = useState(false);
  if (isCovered && !isAway && Platform.OS === 'android') {
    setIsAway(true);
  }
  const onWillAppear = useCallback(() => setIsAway(false), []);
  useEffect(() => {
    if (isAway && !isCovered) {
      const timer = setTimeout(onWillAppear, LONGEST_WAY_BACK_MS);
      return () => clearTimeout(timer);
    }
  }, [isAway, isCovered, onWillAppear]);
  return { isAway, onWillAppear };
}

function transitionOf({ params }: StackRoute): StackAnimationTypes {
  const transition = params && 'transition' in params ? params.transition : undefined;
  return transition ? animations[transition] : 'default';
}

const styles = StyleSheet.create({ fill: { flex: 1 }, card: { flex: 1, backgroundColor: Palette.White } });
