// biome-ignore-all lint/style/useFilenamingConvention: the name is React Native's
const { existsSync } = require('node:fs');
const { join } = require('node:path');

/**
 * Firebase's own libraries serve the iPhone alone, since Android's pushes come through expo-notifications, and end an
 * app that isn't registered: without the file that Expo puts there for a registered build they are left out.
 */
const isRegistered = existsSync(join(__dirname, 'ios/Kalvora/GoogleService-Info.plist'));
const platforms = { android: null, ...(!isRegistered && { ios: null }) };

module.exports = {
  dependencies: {
    '@react-native-firebase/app': { platforms },
    '@react-native-firebase/messaging': { platforms },
  },
};
