import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { splash_screen_logo } from '../../ui/images/logo';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { LOGO_HEIGHT, LOGO_WIDTH, middleOfScreen } from './logoPlace';

/** What the app shows until its stores are there: the logo where the welcome screen takes it over. */
export const InitialSplashScreen = memo(() => {
  const { top } = useSafeAreaInsets();
  return (
    <View style={[styles.background, { paddingTop: top }]}>
      <PictureView src={splash_screen_logo} style={styles.logo} />
    </View>
  );
});

const styles = StyleSheet.create({
  background: { flex: 1, alignItems: 'center', backgroundColor: Palette.Accent },
  logo: { width: LOGO_WIDTH, height: LOGO_HEIGHT, marginTop: middleOfScreen - LOGO_HEIGHT / 2 },
});
