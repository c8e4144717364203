/*
 * Turns the navigation state into drawn screens. The state comes in through props, the stack view
 * draws each route through `renderScreen`, and a swipe goes back to the store as a back action
 * instead of changing the stack here. Each route gets its own navigation object, header style and
 * error boundary, and loads its code inside that boundary.
 */
import { memo, useCallback, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { Appearing } from '../../ui/taps/Appearing';
import { headerStyles, invisibleHeaderHeightStyle, ownHeaderStyle } from './headerStyles';
import type { NavigationStore } from './NavigationStore';
import { backAction } from './navigationActions';
import type { Route, Routes } from './Route';
import type { ParamName } from './RouteParams';
import { ScreenBoundary } from './ScreenBoundary';
import { HeaderStyleContext } from './ScreenHeader';
import { ScreenNavigation, type ScreenProps } from './ScreenNavigation';
import type { StackRoute } from './StackState';
import { StackView } from './StackView';
import { useBrowserHistory } from './useBrowserHistory';
import { useScreenTransitions } from './useScreenTransitions';

interface Props extends Pick<NavigationStore, 'navigationState' | 'dispatch'> {
  routes: Routes;
}

/** Draws the stack of screens that it is given, and keeps nothing of it. */
export function AppNavigator({ routes, ...store }: Props) {
  const { navigationState, dispatch } = store;
  useBrowserHistory(store);
  // `index` must point into `routes`, as the key of the active route is read without a check.
  const onShown = useScreenTransitions(navigationState.routes[navigationState.index]!.key);
  // Names the route by its key, as the same screen can be in the stack more than once.
  const onSwipedAway = useCallback((key: string) => void dispatch(backAction(key)), [dispatch]);
  const renderScreen = useCallback(
    (route: StackRoute) => <RouteScreen route={route} {...(routes[route.routeName] ?? unknownRoute)} />,
    [routes],
  );
  return (
    <StackView
      routes={navigationState.routes}
      renderScreen={renderScreen}
      onShown={onShown}
      onSwipedAway={onSwipedAway}
    />
  );
}

/** A stack that an earlier version of the app has saved may name a route that is no more. */
const unknownRoute: Route = {
  header: 'spacer',
  part: 'other',
  // Runs while `LoadedScreen` renders, beneath the `ScreenBoundary`, so the error is caught there
  // and doesn't take the whole navigator down.
  screen: () => {
    throw new Error('There is no such screen');
  },
};

const looks: Partial<Record<Route['header'], ViewStyle>> = { ...headerStyles, invisible: ownHeaderStyle };

/** The screen of one route. Once it is there, it redraws by what it observes alone. */
const RouteScreen = memo(
  ({ route, header, screen }: Route & { route: StackRoute }) => {
    // Made once and kept for as long as the screen is mounted. As the memo compares only keys, a
    // new route object with the same key doesn't reach it.
    const [navigation] = useState(() => new ScreenNavigation<ParamName>(route));
    return (
      <Appearing style={styles.screen}>
        {(header === 'spacer' || header === 'invisible') && (
          <ScreenContainer style={styles.spacer} pointerEvents="none">
            {header === 'invisible' && <View style={invisibleHeaderHeightStyle} />}
          </ScreenContainer>
        )}
        <HeaderStyleContext value={looks[header] ?? headerStyles.defaultHeaderStyle}>
          <ScreenBoundary navigation={navigation}>
            <LoadedScreen load={screen} navigation={navigation} />
          </ScreenBoundary>
        </HeaderStyleContext>
      </Appearing>
    );
  },
  (former, next) => former.route.key === next.route.key,
);

function LoadedScreen({ load, navigation }: ScreenProps<ParamName> & { load: Route['screen'] }) {
  // Loads once per mounted screen. A factory may return a new component at each call, and a new
  // one would make React mount the screen afresh and lose its state.
  const [Screen] = useState(() => load());
  return <Screen navigation={navigation} />;
}

const styles = StyleSheet.create({ screen: { flex: 1 }, spacer: {} });
