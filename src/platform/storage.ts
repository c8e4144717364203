import { Directory, File, Paths } from 'expo-file-system';

/** Keeps texts under fixed keys over restarts: the stores' documents and a few settings of the device. */
export interface TextStorage {
  read(key: string): Promise<string | undefined>;
  write(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
}

function fileOf(key: string): File {
  const directory = new Directory(Paths.document, 'storage');
  directory.create({ intermediates: true, idempotent: true });
  return new File(directory, encodeURIComponent(key));
}

export const storage: TextStorage = {
  async read(key) {
    const file = fileOf(key);
    return file.exists ? file.text() : undefined;
  },
  async write(key, text) {
    // The system may end the app in the middle of a write, so the former text stays until the new one is whole.
    const draft = fileOf(`${key}.new`);
    await draft.write(text);
    await draft.move(fileOf(key), { overwrite: true });
  },
  async remove(key) {
    const file = fileOf(key);
    if (file.exists) {
      file.delete();
    }
  },
};
