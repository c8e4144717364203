/*
 * Picks no file until a test supplies one.
 */
import type { LocalFile } from '../../storage/files';

export const pickFile = jest.fn(async (): Promise<LocalFile | undefined> => undefined);
