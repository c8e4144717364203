import { StyleSheet, View } from 'react-native';
import { splash_screen_logo } from '../../ui/images/logo';
import { PictureView } from '../../ui/images/Picture';
import { ProgressView } from '../../ui/images/ProgressView';
import { Palette } from '../../ui/tokens/Palette';

/** Looks as the app does while it starts: for screens that are only passed through. */
export function ProgressSplashView() {
  return (
    <View style={styles.screen}>
      <PictureView src={splash_screen_logo} style={styles.logo} />
      <ProgressView style={styles.progress} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: Palette.White },
  logo: { width: 128, height: 128 },
  progress: { marginTop: 48 },
});
