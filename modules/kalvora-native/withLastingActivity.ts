import { AndroidConfig, type ConfigPlugin, withAndroidManifest } from 'expo/config-plugins';

/** Text size, display size and bold text. React Native redraws the texts by itself. */
const CHANGES = ['fontScale', 'density', 'fontWeightAdjustment'];

/** Android would otherwise make the activity anew when the user changes them, and what is entered in a form is lost. */
const withLastingActivity: ConfigPlugin = (config) =>
  withAndroidManifest(config, (manifest) => {
    const { $: activity } = AndroidConfig.Manifest.getMainActivityOrThrow(manifest.modResults);
    const known = activity['android:configChanges']?.split('|') ?? [];
    activity['android:configChanges'] = [...new Set([...known, ...CHANGES])].join('|');
    return manifest;
  });

export default withLastingActivity;
