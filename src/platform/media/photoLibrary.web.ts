import type { PhotoLibrary } from './photoLibrary';

/** A browser shows no page the user's photos; the user picks them one by one. */
export const photoLibrary: PhotoLibrary = {
  getPage: async () => ({ photos: [] }),
  getFile: () => Promise.reject(new Error('There are no photos')),
};
