import { randomUUID } from '../device/randomUUID';
import { fetchPicture, isSamePicture } from './fetchPicture';
import type { ImageCache } from './imageCache';

const SHELF = 'pictures';

/** The addresses under which this page has the pictures in hand. */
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
  const kept = await (await caches.open(SHELF)).match(path);
  return kept && (opened.get(path) ?? open(path, await kept.blob()));
}

export const imageCache: ImageCache = {
  async download(url, former) {
    const response = await fetchPicture(url);
    const shelf = await caches.open(SHELF);
    const kept = former && (await shelf.match(former));
    if (kept && isSamePicture(await kept.arrayBuffer(), await response.clone().arrayBuffer())) {
      return former;
    }
    const path = `/${SHELF}/${randomUUID()}`;
    await shelf.put(path, response.clone());
    open(path, await response.blob());
    return path;
  },
  find: (path) => opened.get(path) ?? read(path),
  async remove(path) {
    close(path);
    await (await caches.open(SHELF)).delete(path);
  },
  async clear() {
    for (const path of opened.keys()) {
      close(path);
    }
    await caches.delete(SHELF);
  },
};
