/*
 * Keeps pictures as responses in the browser's cache storage and hands out object URLs for them. A
 * download saves the picture under a new path and creates its URL at once. After a reload of the
 * page the map is empty, so `find` reads the saved response and creates another URL.
 */
import { randomUUID } from '../device/randomUUID';
import { fetchPicture, isSamePicture } from './fetchPicture';
import type { ImageCache } from './imageCache';

const SHELF = 'pictures';

let shelf: Promise<Cache> | undefined;

/** Opened once, since that is slow and a list shows many pictures at once. */
function openShelf(): Promise<Cache> {
  shelf ??= caches.open(SHELF).catch((error) => {
    shelf = undefined;
    throw error;
  });
  return shelf;
}

/** The object URLs that this page has created for the pictures. */
const opened = new Map<string, string>();

function open(path: string, picture: Blob): string {
  const address = URL.createObjectURL(picture);
  opened.set(path, address);
  return address;
}

function close(path: string): void {
  const address = opened.get(path);
  if (address) {
    URL.revokeObjectURL(address);
    opened.delete(path);
  }
}

async function read(path: string): Promise<string | undefined> {
  const kept = await (await openShelf()).match(path);
  // Looked up once more, as another call may have created the URL during the wait.
  return kept && (opened.get(path) ?? open(path, await kept.blob()));
}

export const imageCache: ImageCache = {
  async download(url, former) {
    const response = await fetchPicture(url);
    const pictures = await openShelf();
    const kept = former && (await pictures.match(former));
    // A body can be read only once, so the comparison takes a clone and leaves the response itself
    // for saving.
    if (kept && isSamePicture(await kept.arrayBuffer(), await response.clone().arrayBuffer())) {
      return former;
    }
    const path = `/${SHELF}/${randomUUID()}`;
    await pictures.put(path, response.clone());
    open(path, await response.blob());
    return path;
  },
  find: (path) => opened.get(path) ?? read(path),
  async remove(path) {
    close(path);
    await (await openShelf()).delete(path);
  },
  async clear() {
    for (const path of opened.keys()) {
      close(path);
    }
    // An opened cache stays tied to the deleted one, so the next call must open another.
    shelf = undefined;
    await caches.delete(SHELF);
  },
};
