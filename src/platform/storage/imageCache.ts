import { Directory, File, Paths } from 'expo-file-system';
import { randomUUID } from '../device/randomUUID';
import { fetchPicture, isSamePicture } from './fetchPicture';

/** Saves downloaded pictures on the device, usually until they are removed. */
export interface ImageCache {
  /**
   * Downloads a picture and yields its path, which is `former` if the picture hasn't changed. Fails with the HTTP
   * `status`, if there was an answer.
   */
  download(url: string, former?: string): Promise<string>;
  /** The address of a saved picture for an image component. In the browser it takes a moment. */
  find(path: string): string | Promise<string | undefined>;
  remove(path: string): Promise<void>;
  clear(): Promise<void>;
}

/**
 * This folder is not in backups, and the system may empty it when space is low. The pictures are then downloaded again.
 */
const shelf = () => new Directory(Paths.cache, 'pictures');

/** Only the name counts, since an update of the app may move its files. */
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
