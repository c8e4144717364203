const appTransforms = require('jest-expo/ios/jest-preset');

/** Packages that ship untranslated modules, which Jest can't load as they are. */
const translated = [
  '(jest-)?react-native',
  '@react-native(-community)?',
  'expo(nent)?',
  '@expo(nent)?/.*',
  '@expo-google-fonts/.*',
  'expo-.*',
  'mobx',
  'mobx-react-lite',
  'react-intl',
  '@formatjs/.*',
  'intl-messageformat',
  'lucide-react-native',
  '@legendapp/list',
  'country-flag-icons',
  'htmlparser2',
  'dom(handler|utils|elementtype|-serializer)',
  'entities',
  'core-client',
].join('|');

const transformIgnorePatterns = [`/node_modules/(?!(${translated})(/|$))`];

// The codec's native build says nothing any more in the second file that a process tests.
process.env.OPUS_FORCE_WASM = 'yes';

// Summer time begins at midnight there, so that a day can begin at one o'clock.
process.env.TZ = 'Africa/Cairo';

module.exports = {
  // The first test of a file also loads, and at times translates, what it draws.
  testTimeout: 30_000,
  // A worker that has nothing left to do still takes a while to give its memory back.
  workerGracefulExitTimeout: 10_000,
  projects: [
    {
      displayName: 'app',
      preset: 'jest-expo/ios',
      // The preset leaves these out, and the icons come as such modules.
      transform: { '\\.mjs$': appTransforms.transform['\\.[jt]sx?$'] },
      testMatch: ['<rootDir>/src/**/*.test.{ts,tsx}'],
      transformIgnorePatterns,
      setupFiles: [...(appTransforms.setupFiles ?? []), '<rootDir>/src/testing/setup.ts'],
    },
    {
      displayName: 'packages',
      testEnvironment: 'node',
      testMatch: ['<rootDir>/{core-client,service}/**/*.test.ts'],
      transformIgnorePatterns,
    },
  ],
};
