import { Directory, File, Paths } from 'expo-file-system';
import { randomUUID } from '../device/randomUUID';

/** A file on the phone that the user has picked, taken or recorded. */
export interface LocalFile {
  uri: string;
  /** Empty when it has none. */
  name: string;
  /** The media type, such as "image/jpeg". */
  type: string;
  /** In bytes; undefined when it is unknown. */
  size?: number | undefined;
}

export interface Files {
  getSize(uri: string): Promise<number>;
  remove(uri: string): Promise<void>;
  /** Copies the file to a place where it stays until it is removed, also after a restart. */
  keep(file: LocalFile): Promise<LocalFile>;
  /** Removes all kept files, except those at these addresses. */
  clearKept(spared?: readonly string[]): Promise<void>;
  /** The form data for an upload. The file is its only part, "file", with a percent-encoded name. */
  toForm(file: LocalFile): Promise<FormData>;
}

const missing = () => new Error('There is no such file');

/** The system may delete picked, taken and recorded files, so they are copied to this folder. */
const shelf = () => new Directory(Paths.document, 'unsent');

/** The prefix of a kept file's address. The rest is only its name, since an update of the app may move the folder. */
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
      // A partial copy would take the last space on a full phone.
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
    // The file may have been deleted since it was picked.
    const bytes = () =>
      fileOf(uri)
        .bytes()
        .catch(() => Promise.reject(missing()));
    // `fetch` reads the bytes and encodes the name when it sends the form.
    form.append('file', { name, type, bytes } as unknown as Blob);
    return form;
  },
};
