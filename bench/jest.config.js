const app = require('../jest.config').projects[0];

/** The benchmark draws on the same mocks of the phone as the unit tests, and runs alone, one file after another. */
module.exports = {
  ...app,
  rootDir: '..',
  testMatch: ['<rootDir>/bench/**/*.bench.ts'],
};
