import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

/** Of the tallest header, and of the row with which a call's screen begins. */
const HEADER_ROOM = 56;

/**
 * Where banners lie over the screens: on the main bar, and where there is none below the header. So they cover neither
 * the buttons there nor what the user is writing in a chat. The oldest stands at the edge, where a newer one doesn't
 * move it.
 */
export const BannerPlace = observer(({ children }: { children: ReactNode }) => {
  const { top } = useSafeAreaInsets();
  return (
    <View
      style={[
        styles.place,
        StoreAwareModel.stores.navigationStore.mainBarVisible ? styles.onMainBar : { top: top + HEADER_ROOM },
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
