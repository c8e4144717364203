import { readdirSync } from 'node:fs';
import { join, parse } from 'node:path';

const FORMS = join(__dirname, '../platform/__mocks__');

// Every facility of the phone with a form in `__mocks__` has it in all tests, which steer it through that file:
// `import { setNetwork } from '../../platform/__mocks__/network'`.
for (const { name } of readdirSync(FORMS).map((file) => parse(file))) {
  // Jest's own way of using `__mocks__` would give the code another instance than the test.
  jest.doMock(`../platform/${name}`, () => jest.requireActual(join(FORMS, name)));
}
