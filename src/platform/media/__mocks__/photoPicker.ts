/*
 * Yields no photo in any of the three ways until a test sets another result.
 */
import type { LocalFile } from '../../storage/files';

export const photoPicker = {
  takePhoto: jest.fn(async (): Promise<LocalFile | undefined> => undefined),
  choosePhoto: jest.fn(async (): Promise<LocalFile | undefined> => undefined),
  getLostPhoto: jest.fn(async (): Promise<LocalFile | undefined> => undefined),
};
