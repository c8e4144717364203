import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { registerRoutes } from '../shell/navigation/routeTable';
import { routes } from '../start/routes';

const PLATFORM = join(__dirname, '../platform');

// Replaces each module of `platform` that has a form in `__mocks__`, in all tests. A test controls it by importing that
// file: `import { setNetwork } from '../../platform/device/__mocks__/network'`.
for (const file of readdirSync(PLATFORM, { encoding: 'utf8', recursive: true })) {
  const [, folder, name] = /^(\w+)\/__mocks__\/(\w+)\.ts$/.exec(file) ?? [];
  if (folder && name) {
    // `jest.mock` would create a second instance for the code under test.
    jest.doMock(join(PLATFORM, folder, name), () => jest.requireActual(join(PLATFORM, file)));
  }
}

// For tests that start only the navigation.
registerRoutes(routes);
