import type { ImageCache } from '../imageCache';

/** The pictures that are kept, by path. */
export const keptPictures = new Map<string, string>();
/** The downloads that wait for an answer, by address. */
export const downloads = new Map<string, { succeed(): void; fail(status?: number): void }>();

let count = 0;

export const imageCache: ImageCache = {
  download: (url) =>
    new Promise((resolve, reject) => {
      downloads.set(url, {
        succeed() {
          const path = `/pictures/${++count}`;
          keptPictures.set(path, url);
          resolve(path);
        },
        fail: (status) => reject(Object.assign(new Error('No picture'), { status })),
      });
    }),
  find: (path) => `file://${path}`,
  remove: async (path) => void keptPictures.delete(path),
  clear: async () => keptPictures.clear(),
};
