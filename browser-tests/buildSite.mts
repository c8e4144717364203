import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { servicePort, siteFolder } from './settings.mts';

/** Builds the app for the browser; KALVORA_KEEP_BUILD=yes takes the build that the last run has made. */
export function buildSite(): void {
  if (process.env.KALVORA_KEEP_BUILD !== 'yes' || !existsSync(siteFolder)) {
    run('expo', ['export', '--platform', 'web', '--output-dir', siteFolder], {
      EXPO_PUBLIC_CORE_ENV: `http://127.0.0.1:${servicePort}`,
      EXPO_PUBLIC_IS_DEV: 'true',
    });
  }
}

/** Runs a program to its end, and ends with it when it fails. */
export function run(command: string, args: string[], settings: Record<string, string> = {}): void {
  const { status } = spawnSync(command, args, { stdio: 'inherit', env: { ...process.env, ...settings } });
  if (status !== 0) {
    process.exit(status ?? 1);
  }
}
