/**
 * Starts the development service and the app in the browser, side by side, until Ctrl+C.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { connect } from 'node:net';

const servicePort = process.env.KALVORA_SERVICE_PORT ?? '8090';
const appPort = process.env.KALVORA_APP_PORT ?? '8081';

for (const [port, setting] of [
  [servicePort, 'KALVORA_SERVICE_PORT'],
  [appPort, 'KALVORA_APP_PORT'],
]) {
  // Both ports are tried before anything starts, so a taken one ends the script while there is no
  // child to clean up.
  if (await isTaken(Number(port))) {
    console.error(`Port ${port} is taken. Set ${setting} to a free one, or end the program that uses it.`);
    process.exit(1);
  }
}

const service = run('node', ['service/src/main.ts'], {
  KALVORA_SERVICE_PORT: servicePort,
  KALVORA_WEB_APP: `http://localhost:${appPort}`,
});
// Its server hands out the project's files, so it is for this machine alone.
const app = run('expo', ['start', '--web', '--localhost', '--port', appPort], {
  EXPO_OFFLINE: '1',
  EXPO_PUBLIC_CORE_ENV: process.env.EXPO_PUBLIC_CORE_ENV ?? `http://127.0.0.1:${servicePort}`,
  EXPO_PUBLIC_IS_DEV: process.env.EXPO_PUBLIC_IS_DEV ?? 'true',
  BROWSER: process.env.BROWSER ?? 'none',
});

console.log(`
  Kalvora            http://localhost:${appPort}   (the first page takes a moment to build)
  Sign in as         admin@example.com or agent@example.com, password ${process.env.KALVORA_DEV_PASSWORD || 'kalvora-dev'}
`);

/** Neither is of use without the other. */
for (const [program, other] of [
  [service, app],
  [app, service],
] as const) {
  program.on('exit', (code) => {
    other.kill();
    // The first code other than 0 stays. If the service fails with 1 and the app, killed in turn,
    // reports null, that null counts as 0 and the script still ends with 1.
    process.exitCode ||= code ?? 0;
  });
}
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  // With a listener, Node no longer ends at these signals by itself: the script lives on until
  // both children have exited.
  process.on(signal, () => {
    service.kill();
    app.kill();
  });
}

function run(command: string, args: string[], settings: Record<string, string>): ChildProcess {
  // The settings come last, so they win over variables of the same name in the environment.
  return spawn(command, args, { stdio: 'inherit', env: { ...process.env, ...settings } });
}

function isTaken(port: number): Promise<boolean> {
  return new Promise((resolve) => {
    // A connection that succeeds proves that something listens there; any error counts as a free
    // port.
    const attempt = connect(port, '127.0.0.1');
    attempt.once('connect', () => {
      attempt.destroy();
      resolve(true);
    });
    attempt.once('error', () => resolve(false));
  });
}
