/*
 * Serves pages from an array that tests fill.
 */
import type { LibraryPhoto, PhotoLibrary } from '../photoLibrary';

/** The photos in the phone's library. */
export const libraryPhotos: LibraryPhoto[] = [];

/**
 * Of five photos in pages of two, the starts 0, 2 and 4 give as next 2, 4 and undefined.
 */
export const photoLibrary = {
  getPage: jest.fn(async (count: number, start = 0) => ({
    photos: libraryPhotos.slice(start, start + count),
    next: start + count < libraryPhotos.length ? start + count : undefined,
  })),
  getFile: jest.fn(async ({ uri, name }: LibraryPhoto) => ({
    uri: `file:///${uri}`,
    name,
    type: 'image/jpeg',
  })),
} satisfies PhotoLibrary;
