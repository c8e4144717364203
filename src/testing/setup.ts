import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { registerRoutes } from '../shell/navigation/routeTable';
import { routes } from '../start/routes';

const PLATFORM = join(__dirname, '../platform');

// Every facility of the phone with a form in `__mocks__` has it in all tests, which steer it through that file:
// `import { setNetwork } from '../../platform/device/__mocks__/network'`.
for (const file of readdirSync(PLATFORM, { encoding: 'utf8', recursive: true })) {
  const [, folder, name] = /^(\w+)\/__mocks__\/(\w+)\.ts$/.exec(file) ?? [];
  if (folder && name) {
    // Jest's own way of using `__mocks__` would give the code another instance than the test.
    jest.doMock(join(PLATFORM, folder, name), () => jest.requireActual(join(PLATFORM, file)));
  }
}

// For the tests that start the navigation alone.
registerRoutes(routes);
