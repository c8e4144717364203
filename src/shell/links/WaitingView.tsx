import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenHeader } from '../navigation/ScreenHeader';
import { ProgressSplashView } from './ProgressSplashView';

/** Mostly it is over sooner, and the way back would only flash up. */
const PATIENCE_MS = 3000;

/** Is shown while a link waits for the service, and offers a way back when that takes long. */
export function WaitingView({ onLeave }: { onLeave: () => void }) {
  const [isSlow, setSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setSlow(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, []);
  return (
    <>
      <ProgressSplashView />
      {isSlow && (
        <View style={styles.wayBack}>
          <ScreenHeader left={<HeaderButton icon="close" onPress={onLeave} />} />
        </View>
      )}
    </>
  );
}

// Over the picture, which would move otherwise.
const styles = StyleSheet.create({ wayBack: { position: 'absolute', top: 0, left: 0, right: 0 } });
