import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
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
  const edge = useSafeAreaInsets().top + HEADER_ROOM;
  const { place } = keptInSight;
  const isFree = !place || place.bottom < edge || place.top > edge + BANNER_HEIGHT;
  return (
    <View
      style={[
        styles.place,
        StoreAwareModel.stores.navigationStore.mainBarVisible
          ? styles.onMainBar
          : { top: isFree ? edge : place.bottom },
      ]}
    >
      {children}
    </View>
  );
});

const styles = StyleSheet.create({
  place: { position: 'absolute', left: 0, right: 0, pointerEvents: 'box-none' },
  onMainBar: { bottom: 0, flexDirection: 'column-reverse' },
});
