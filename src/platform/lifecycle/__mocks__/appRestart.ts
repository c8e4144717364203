/*
 * Imitates a restart without reloading anything; tests set the process mark themselves, to
 * undefined for iOS.
 */
import type { AppRestart } from '../appRestart';

let processMark: string | undefined = 'process 1';

export function setProcessMark(mark: string | undefined): void {
  processMark = mark;
}

export const appRestart = {
  restart: jest.fn(async () => {}),
  getProcessMark: async () => processMark,
} satisfies AppRestart;
