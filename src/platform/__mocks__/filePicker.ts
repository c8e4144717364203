/*
 * Answers as if the user had picked nothing, unless a test sets another result.
 */
import type { LocalFile } from '../files';

export const pickFile = jest.fn(async (): Promise<LocalFile | undefined> => undefined);
