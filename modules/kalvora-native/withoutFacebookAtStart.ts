import { type ConfigPlugin, withPodfile } from 'expo/config-plugins';

const ALL = 'use_expo_modules!\n';
const OTHERS = "use_expo_modules!(exclude: ['react-native-fbsdk-next'])\n";

/**
 * Leaves out the part of Facebook's kit that starts it with the iPhone's app, and tells Facebook of each start. React
 * Native's part, by which people sign in, stays, and `KalvoraFacebookReturn` leads them back.
 */
const withoutFacebookAtStart: ConfigPlugin = (config) =>
  withPodfile(config, (podfile) => {
    const { contents } = podfile.modResults;
    if (!contents.includes(ALL) && !contents.includes(OTHERS)) {
      throw new Error("Expo's Podfile has changed: see withoutFacebookAtStart");
    }
    podfile.modResults.contents = contents.replace(ALL, OTHERS);
    return podfile;
  });

export default withoutFacebookAtStart;
