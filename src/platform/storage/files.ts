import { File } from 'expo-file-system';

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
  /** The same file as one that is still there after a restart. */
  keep(file: LocalFile): Promise<LocalFile>;
  /** A form for an upload: the file is its one part, "file", with its name percent-encoded. */
  toForm(file: LocalFile): Promise<FormData>;
}

const missing = () => new Error('There is no such file');

export const files: Files = {
  async getSize(uri) {
    const { exists, size } = new File(uri).info();
    if (!exists || size === undefined) {
      throw missing();
    }
    return size;
  },
  remove: async (uri) => new File(uri).delete(),
  keep: async (file) => file,
  async toForm({ uri, name, type }) {
    const form = new FormData();
    // It may have been deleted since the user has picked it.
    const bytes = () => new File(uri).bytes().catch(() => Promise.reject(missing()));
    // `fetch` takes the bytes and encodes the name when it sends the form.
    form.append('file', { name, type, bytes } as unknown as Blob);
    return form;
  },
};
