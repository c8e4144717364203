/*
 * Simulates the picture cache. A download stays pending until the test settles it through its
 * entry in `downloads`.
 */
import type { ImageCache } from '../imageCache';

/** The content of the saved pictures, by path. */
export const keptPictures = new Map<string, string>();
/** The running downloads, by address. */
export const downloads = new Map<string, { succeed(picture?: string): void; fail(status?: number): void }>();

let count = 0;

export const imageCache: ImageCache = {
  download: (url, former) =>
    new Promise((resolve, reject) => {
      downloads.set(url, {
        succeed(picture = url) {
          // An unchanged picture keeps its path: if /pictures/1 holds "a", a refresh with "a"
          // yields /pictures/1 again, while "b" gets a new path.
          const isKept = former !== undefined && keptPictures.get(former) === picture;
          const path = isKept ? former : `/pictures/${++count}`;
          keptPictures.set(path, picture);
          resolve(path);
        },
        fail: (status) => reject(Object.assign(new Error('No picture'), { status })),
      });
    }),
  find: (path) => `file://${path}`,
  remove: async (path) => void keptPictures.delete(path),
  clear: async () => keptPictures.clear(),
};
