/*
 * Shows one page at a time under a bar of equal tabs. The index lives here and is passed down to
 * the tab view and the bar; a press or a finished swipe comes back through `onIndexChange`, which
 * updates it and then tells the parent. The bar's indicator follows the animated position instead,
 * so it moves along during a swipe, while the title's colour waits for the index.
 */
import { cloneElement, type ReactElement, useState } from 'react';
import { Animated, Platform, StyleSheet, Text, TouchableNativeFeedback, View } from 'react-native';
import { useSafeAreaFrame } from 'react-native-safe-area-context';
import { type SceneRendererProps, TabView } from 'react-native-tab-view';
import { PlatformTouchable } from '../buttons/PlatformTouchable';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';

interface TabbedViewProps<Navigation> {
  titles: string[];
  /** The page of each tab. */
  views: ReactElement<{ navigation?: Navigation }>[];
  /** The screen's own navigation, which is passed to every page. */
  navigation: Navigation;
  /**
   * Read only at the mount; a later value doesn't switch the tab.
   */
  initialTabIndex?: number;
  onTabChange?: (index: number) => void;
}

interface TabRoute {
  key: string;
  title: string;
}

/** Pages with tabs, switched by a press or a swipe. */
export function TabbedView<Navigation>({
  titles,
  views,
  navigation,
  initialTabIndex = 0,
  onTabChange,
}: TabbedViewProps<Navigation>) {
  const { width } = useSafeAreaFrame();
  const [index, setIndex] = useState(initialTabIndex);
  const [isSwiped, setIsSwiped] = useState(false);
  // The routes are fixed at the mount, so later titles aren't taken over, while `views` is read
  // anew at each render. The key is the position as text: route "2" shows `views[2]`, so there
  // must be a view for each title.
  const [routes] = useState(() => titles.map((title, position) => ({ key: String(position), title })));

  return (
    <TabView
      navigationState={{ index, routes }}
      initialLayout={{ width, height: 0 }}
      // A page is mounted when it is first shown.
      lazy
      renderTabBar={(bar) => <TabBar {...bar} routes={routes} index={index} />}
      renderScene={({ route }) => (
        <View style={styles.page} ref={keepFocusOut(route.key !== String(index) && !isSwiped)}>
          {cloneElement(views[Number(route.key)]!, { navigation })}
        </View>
      )}
      // The index changes only when the swipe has ended, but the user may press something on the page before.
      onSwipeStart={() => setIsSwiped(Platform.OS === 'web')}
      onIndexChange={(changed) => {
        setIsSwiped(false);
        setIndex(changed);
        onTabChange?.(changed);
      }}
    />
  );
}

/** In the browser the tab key would otherwise reach the hidden pages. */
const keepFocusOut = (isHidden: boolean) => (page: unknown) => {
  // Each render makes a new ref callback, which React runs again, so the attribute follows the
  // index. React also calls the former one with null, hence the `?.`.
  if (Platform.OS === 'web') {
    (page as HTMLElement | null)?.toggleAttribute('inert', isHidden);
  }
};

interface TabBarProps extends SceneRendererProps {
  routes: TabRoute[];
  index: number;
}

function TabBar({ routes, index, position, layout, jumpTo }: TabBarProps) {
  // On a width of 360, four tabs get 90 each and keep the normal title; on 320 they get 80, which
  // is below 90, and the title shrinks. At position 1.5 a width of 90 puts the indicator at 135,
  // halfway between the second and the third tab.
  const tabWidth = layout.width / routes.length;
  return (
    <View style={styles.bar} accessibilityRole="tablist">
      {routes.map(({ key, title }) => {
        const isShown = key === String(index);
        return (
          <PlatformTouchable
            key={key}
            accessibilityRole="tab"
            aria-selected={isShown}
            background={TouchableNativeFeedback.Ripple?.(Palette.AndroidRipple, false)}
            onPress={() => jumpTo(key)}
            style={styles.touchArea}
          >
            <View style={styles.tab}>
              <Text
                style={[styles.title, isShown && styles.shownTitle, tabWidth < 90 && styles.smallTitle]}
                numberOfLines={1}
              >
                {title}
              </Text>
            </View>
          </PlatformTouchable>
        );
      })}
      <Animated.View
        style={[
          styles.indicator,
          { width: tabWidth, transform: [{ translateX: Animated.multiply(position, tabWidth) }] },
        ]}
      />
    </View>
  );
}

/**
 * The indicator's `bottom: -1` lays it over the bar's border of 1, not above it.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  bar: {
    flexDirection: 'row',
    backgroundColor: Palette.White,
    borderBottomWidth: 1,
    borderBottomColor: Palette.MidGrey,
  },
  touchArea: { flex: 1 },
  tab: { flex: 1, minHeight: 48, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 4 },
  title: { ...Typography.Small1, color: Palette.DarkGrey },
  shownTitle: { color: Palette.DarkBlue },
  /** So that four tabs fit on a narrow phone. */
  smallTitle: { fontSize: 13 },
  indicator: { position: 'absolute', bottom: -1, left: 0, height: 2, backgroundColor: Palette.Accent },
});
