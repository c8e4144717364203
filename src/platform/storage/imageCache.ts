import { Directory, File, Paths } from 'expo-file-system';
import { randomUUID } from '../device/randomUUID';
import { fetchPicture, isSamePicture } from './fetchPicture';

/** Keeps pictures from the network on the device, over restarts and as a rule until somebody removes them. */
export interface ImageCache {
  /**
   * Yields the kept picture's path, which is the `former` one if that is still the same picture. Fails with the answer's
   * HTTP `status`, if there was an answer.
   */
  download(url: string, former?: string): Promise<string>;
  /** What a picture element takes for a kept picture: at once, or after a look into the browser's store. */
  find(path: string): string | Promise<string | undefined>;
  remove(path: string): Promise<void>;
  clear(): Promise<void>;
}

/** Backups leave this folder out. The system may empty it when room gets scarce; the pictures then come anew. */
const shelf = () => new Directory(Paths.cache, 'pictures');

/** An update of the app may move its files, so only the name counts. */
const fileOf = (path: string) => new File(shelf(), path.slice(path.lastIndexOf('/') + 1));

export const imageCache: ImageCache = {
  async download(url, former) {
    const picture = await (await fetchPicture(url)).arrayBuffer();
    if (former && fileOf(former).exists && isSamePicture(await fileOf(former).arrayBuffer(), picture)) {
      return former;
    }
    shelf().create({ intermediates: true, idempotent: true });
    const file = new File(shelf(), randomUUID());
    await file.write(new Uint8Array(picture));
    return file.uri.replace('file://', '');
  },
  find: (path) => fileOf(path).uri,
  async remove(path) {
    const file = fileOf(path);
    if (file.exists) {
      file.delete();
    }
  },
  async clear() {
    if (shelf().exists) {
      shelf().delete();
    }
  },
};
