import { observer } from 'mobx-react-lite';
import { type ComponentRef, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { BesideField } from '../../ui/inputs/BesideField';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { keptInSight } from '../../ui/screens/keptInSight';

/** Of the tallest header, and of the row with which a call's screen begins. */
const HEADER_ROOM = 56;
/** Of the tallest banner. */
const BANNER_HEIGHT = 96;

/**
 * Where banners lie over the screens: at the bottom, on the main bar or the keyboard, and where the user writes or
 * presses something there, below the header. The oldest stands at the edge, where a newer one doesn't move it.
 */
export const BannerPlace = observer(({ children }: { children: ReactNode }) => {
  const { isBottomFree, mainBarVisible } = StoreAwareModel.stores.navigationStore;
  const { bottom, top } = useSafeAreaInsets();
  const edge = top + HEADER_ROOM;
  const { screens, needed } = useNeededPlace();
  const isInTheWay = !!needed && needed.bottom > edge && needed.top < edge + BANNER_HEIGHT;
  const isAtBottom = isBottomFree && (mainBarVisible || !needed?.isLow);
  return (
    <View ref={screens} style={[styles.screens, isAtBottom && styles.low]}>
      {/* They would move under the finger when the field lost the focus. */}
      <BesideField
        style={[
          styles.banners,
          isAtBottom ? styles.upwards : { marginTop: isInTheWay ? needed.bottom : edge },
        ]}
      >
        {children}
      </BesideField>
      {isAtBottom && (
        <View style={[styles.spacer, { paddingBottom: mainBarVisible ? 0 : bottom }]}>
          <KeyboardSpacer />
        </View>
      )}
    </View>
  );
});

/** Where on the screens the view is that is kept in sight. */
function useNeededPlace() {
  const screens = useRef<ComponentRef<typeof View>>(null);
  const [needed, setNeeded] = useState<{ top: number; bottom: number; isLow: boolean }>();
  const { view } = keptInSight;
  const { pendingNotifications } = StoreAwareModel.stores.notificationsStore;
  const insets = useSafeAreaInsets();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the user may have scrolled until a banner comes, and with other insets something above has come or gone
  useLayoutEffect(() => {
    screens.current?.measureInWindow((_x, start, _width, room) =>
      view?.measureInWindow((_left, y, _width, height) => {
        const top = y - start;
        const seen = room - (Keyboard.metrics?.()?.height ?? 0);
        setNeeded({ top, bottom: top + height, isLow: top + height > seen / 2 });
      }),
    );
  }, [view, pendingNotifications, insets]);
  return { screens, needed: view ? needed : undefined };
}

const styles = StyleSheet.create({
  screens: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  low: { justifyContent: 'flex-end' },
  banners: { pointerEvents: 'box-none' },
  upwards: { flexDirection: 'column-reverse' },
  spacer: { pointerEvents: 'none' },
});
