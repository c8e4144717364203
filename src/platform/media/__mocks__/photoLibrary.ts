import type { LocalFile } from '../../storage/files';
import type { PhotoLibrary } from '../photoLibrary';

/** The photos in the phone's library. */
export const libraryPhotos: LocalFile[] = [];

export const photoLibrary = {
  getPage: jest.fn(async (count: number, start = 0) => ({
    photos: libraryPhotos.slice(start, start + count),
    next: start + count < libraryPhotos.length ? start + count : undefined,
  })),
} satisfies PhotoLibrary;
