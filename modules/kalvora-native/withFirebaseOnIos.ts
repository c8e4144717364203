import withFirebase from '@react-native-firebase/app/app.plugin.js';
import type { ConfigPlugin, ExportedConfig } from 'expo/config-plugins';

/**
 * Firebase's own plugin writes no Android project without a file for Android, where the app doesn't use its libraries:
 * pushes come through expo-notifications there.
 */
const withFirebaseOnIos: ConfigPlugin = (config: ExportedConfig) => {
  const android = { ...config.mods?.android };
  const { mods, ...project }: ExportedConfig = withFirebase(config, {});
  return { ...project, mods: { ...mods, android } };
};

export default withFirebaseOnIos;
