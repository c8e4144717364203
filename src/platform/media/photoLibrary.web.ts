import type { PhotoLibrary } from './photoLibrary';

/** Browsers don't give access to the user's photos; the user picks single ones. */
export const photoLibrary: PhotoLibrary = {
  getPage: async () => ({ photos: [] }),
  getFile: () => Promise.reject(new Error('There are no photos')),
};
