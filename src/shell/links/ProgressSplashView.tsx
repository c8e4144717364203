import { StyleSheet, View } from 'react-native';
import { icon_progress_color } from '../../ui/images/icons';
import { splash_screen_logo } from '../../ui/images/logo';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';

/** Looks as the app does while it starts: for screens that are only passed through. */
export function ProgressSplashView() {
  return (
    <View style={styles.screen}>
      <PictureView src={splash_screen_logo} style={styles.logo} />
      <PictureView src={icon_progress_color} style={styles.progress} />
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: Palette.White },
  logo: { width: 128, height: 128 },
  progress: { width: 26, height: 26, marginTop: 48 },
});
