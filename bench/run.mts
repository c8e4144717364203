/** Prints each speed goal as a ratio of two times of one run. `npm run bench -- savedState` measures one. */
import { spawnSync } from 'node:child_process';

const { status } = spawnSync(
  'jest',
  ['--config', 'bench/jest.config.js', '--runInBand', ...process.argv.slice(2)],
  {
    stdio: 'inherit',
    env: { ...process.env, NODE_ENV: 'production' },
  },
);
process.exit(status ?? 1);
