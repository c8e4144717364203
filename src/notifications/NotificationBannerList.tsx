/*
 * Draws the pending notifications as a column of banners at the top of the screen. The list
 * observes the store, so adding or removing a notification redraws it. Each banner fades by its
 * own timer and then has its notification removed from the store, which is what takes it off the
 * screen; a tap removes it at once.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Animated, Platform, StyleSheet, Text, View } from 'react-native';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { PlatformTouchable } from '../ui/buttons/PlatformTouchable';
import { raised } from '../ui/buttons/raised';
import { ScreenContainer } from '../ui/screens/ScreenContainer';
import { Palette } from '../ui/tokens/Palette';
import { TOUCH_SIZE } from '../ui/tokens/sizes';
import { Typography } from '../ui/tokens/Typography';

const SHOWN_MS = 5000;

/** What has just happened, over every screen: the newest below the others, each for a few seconds. */
export const NotificationBannerList = observer(() => {
  const { notificationsStore } = StoreAwareModel.stores;
  if (notificationsStore.pendingNotifications.length === 0) {
    return null;
  }
  // With `box-none` the container itself takes no touches, so the screen beneath stays usable
  // beside the banners.
  return (
    <ScreenContainer style={styles.list} pointerEvents="box-none" forceInset={{ bottom: 'never' }}>
      {notificationsStore.pendingNotifications.map((notification) => (
        <NotificationBanner
          key={notification.id}
          title={notification.title}
          onHide={() => notificationsStore.removePendingNotification(notification)}
        />
      ))}
    </ScreenContainer>
  );
});

function NotificationBanner({ title, onHide }: { title: string; onHide: () => void }) {
  // The initializer runs once, so a redraw of the list keeps the same value and doesn't disturb a
  // fade under way.
  const [opacity] = useState(() => new Animated.Value(1));

  // biome-ignore lint/correctness/useExhaustiveDependencies: its time runs from when it is first shown
  useEffect(() => {
    const timer = setTimeout(() => {
      // An untouched banner goes after about 5.3 seconds: 5000 ms in full, then 300 ms of fading.
      // A fade that is stopped early reports `finished` as false and removes nothing.
      Animated.timing(opacity, { toValue: 0, duration: 300, useNativeDriver: Platform.OS !== 'web' }).start(
        ({ finished }) => finished && onHide(),
      );
    }, SHOWN_MS);
    // A banner tapped away before its time unmounts, and its timer must not start a fade
    // afterwards.
    return () => clearTimeout(timer);
  }, []);

  return (
    <Animated.View style={{ opacity }} accessibilityLiveRegion="polite">
      <PlatformTouchable onPress={onHide}>
        <View style={styles.banner}>
          <Text style={styles.title} numberOfLines={2}>
            {title}
          </Text>
        </View>
      </PlatformTouchable>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  list: { position: 'absolute', top: 0, left: 0, right: 0 },
  banner: {
    minHeight: TOUCH_SIZE + 12,
    justifyContent: 'center',
    marginTop: 8,
    marginHorizontal: 8,
    padding: 12,
    borderRadius: 12,
    backgroundColor: Palette.White,
    elevation: 6,
    ...raised,
  },
  title: { ...Typography.Small1, textAlign: 'center' },
});
