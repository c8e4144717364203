import { observer } from 'mobx-react-lite';
import { type ComponentRef, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { keptInSight } from '../../ui/screens/keptInSight';

/** Of the tallest header, and of the row with which a call's screen begins. */
const HEADER_ROOM = 56;
/** Of the tallest banner. */
const BANNER_HEIGHT = 96;

/**
 * Where banners lie over the screens: on the main bar, and where there is none below the header, and below what the
 * user needs there. So they cover neither the buttons there nor what the user is writing. The oldest stands at the
 * edge, where a newer one doesn't move it.
 */
export const BannerPlace = observer(({ children }: { children: ReactNode }) => {
  const { mainBarVisible } = StoreAwareModel.stores.navigationStore;
  const edge = useSafeAreaInsets().top + HEADER_ROOM;
  const { screens, needed } = useNeededPlace();
  const isFree = !needed || needed.bottom < edge || needed.top > edge + BANNER_HEIGHT;
  return (
    <View ref={screens} style={styles.screens}>
      <View
        style={[styles.place, mainBarVisible ? styles.onMainBar : { top: isFree ? edge : needed.bottom }]}
      >
        {children}
      </View>
    </View>
  );
});

/** Where on the screens the view is that is kept in sight. */
function useNeededPlace() {
  const screens = useRef<ComponentRef<typeof View>>(null);
  const [needed, setNeeded] = useState<{ top: number; bottom: number }>();
  const { view } = keptInSight;
  const { pendingNotifications } = StoreAwareModel.stores.notificationsStore;
  const insets = useSafeAreaInsets();
  // biome-ignore lint/correctness/useExhaustiveDependencies: the user may have scrolled until a banner comes, and with other insets something above has come or gone
  useLayoutEffect(() => {
    screens.current?.measureInWindow((_x, start) =>
      view?.measureInWindow((_left, y, _width, height) => {
        const top = y - start;
        setNeeded({ top, bottom: top + height });
      }),
    );
  }, [view, pendingNotifications, insets]);
  return { screens, needed: view ? needed : undefined };
}

const styles = StyleSheet.create({
  screens: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  place: { position: 'absolute', left: 0, right: 0, pointerEvents: 'box-none' },
  onMainBar: { bottom: 0, flexDirection: 'column-reverse' },
});
