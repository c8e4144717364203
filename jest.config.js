/** Packages that ship untranslated modules, which Jest can't load as they are. */
const translated = [
  '(jest-)?react-native',
  'react-native-(pager|tab)-view',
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

// As the app is in the stores.
process.env.EXPO_PUBLIC_APPLE_SIGN_IN = 'true';

/** The app's tests with the modules and views of one of the phones' systems. */
function appOn(system, tests) {
  const { setupFiles = [], transform } = require(`jest-expo/${system}/jest-preset`);
  return {
    displayName: system === 'ios' ? 'app' : `app on ${system}`,
    preset: `jest-expo/${system}`,
    // The preset leaves these out, and the icons come as such modules.
    transform: { '\\.mjs$': transform['\\.[jt]sx?$'] },
    testMatch: [`<rootDir>/${tests}`],
    transformIgnorePatterns,
    setupFiles: [...setupFiles, '<rootDir>/src/testing/setup.ts'],
  };
}

module.exports = {
  // The first test of a file also loads, and at times translates, what it draws.
  testTimeout: 30_000,
  // A worker that has nothing left to do still takes a while to give its memory back.
  workerGracefulExitTimeout: 10_000,
  projects: [
    appOn('ios', 'src/**/*.test.{ts,tsx}'),
    // What the two systems draw differently is seen where every screen is drawn.
    appOn('android', 'src/start/routes.test.tsx'),
    {
      displayName: 'packages',
      testEnvironment: 'node',
      testMatch: ['<rootDir>/{core-client,service}/**/*.test.ts'],
      transformIgnorePatterns,
    },
  ],
};
