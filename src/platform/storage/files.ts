import { Directory, File, Paths } from 'expo-file-system';
import { randomUUID } from '../device/randomUUID';

/** A file on the phone that the user has picked, taken or recorded. */
export interface LocalFile {
  uri: string;
  /** Empty when the phone gives none. */
  name: string;
  /** The media type, such as "image/jpeg". */
  type: string;
  /** Bytes; missing when the phone doesn't tell by itself. */
  size?: number | undefined;
}

export interface Files {
  getSize(uri: string): Promise<number>;
  remove(uri: string): Promise<void>;
  /** The same file as one that is still there after a restart, until it is removed. */
  keep(file: LocalFile): Promise<LocalFile>;
  /** Removes all that was kept, but for what lies at these addresses. */
  clearKept(spared?: readonly string[]): Promise<void>;
  /** A form for an upload: the file is its one part, "file", with its name percent-encoded. */
  toForm(file: LocalFile): Promise<FormData>;
}

const missing = () => new Error('There is no such file');

/** What is picked, taken or recorded lies where the system tidies up. */
const shelf = () => new Directory(Paths.document, 'unsent');

/** Begins the address of a kept file, which has only a name: an update of the app may move the rest. */
const KEPT = 'kept:';

const fileOf = (uri: string) =>
  uri.startsWith(KEPT) ? new File(shelf(), uri.slice(KEPT.length)) : new File(uri);

export const files: Files = {
  async getSize(uri) {
    const { exists, size } = fileOf(uri).info();
    if (!exists || size === undefined) {
      throw missing();
    }
    return size;
  },
  remove: async (uri) => fileOf(uri).delete(),
  async keep(file) {
    const uri = `${KEPT}${randomUUID()}`;
    shelf().create({ intermediates: true, idempotent: true });
    const copy = fileOf(uri);
    try {
      await fileOf(file.uri).copy(copy);
    } catch (error) {
      // Half of it takes the last room on a phone that is full.
      if (copy.exists) {
        copy.delete();
      }
      throw error;
    }
    return { ...file, uri };
  },
  async clearKept(spared = []) {
    for (const kept of shelf().exists ? shelf().list() : []) {
      if (!spared.includes(KEPT + kept.name)) {
        kept.delete();
      }
    }
  },
  async toForm({ uri, name, type }) {
    const form = new FormData();
    // It may have been deleted since the user has picked it.
    const bytes = () =>
      fileOf(uri)
        .bytes()
        .catch(() => Promise.reject(missing()));
    // `fetch` takes the bytes and encodes the name when it sends the form.
    form.append('file', { name, type, bytes } as unknown as Blob);
    return form;
  },
};
