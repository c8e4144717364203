import type { Files } from './files';

/** Fails when the file was deleted since it was picked. */
async function read(uri: string): Promise<Blob> {
  const response = await fetch(uri).catch(() => Promise.reject(new Error('There is no such file')));
  return response.blob();
}

/** As a data URL it can be saved, while the browser forgets its files with the page. */
async function readAsText(uri: string): Promise<string> {
  const file = await read(uri);
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}

export const files: Files = {
  getSize: async (uri) => (await read(uri)).size,
  remove: async (uri) => URL.revokeObjectURL(uri),
  keep: async (file) => ({ ...file, uri: await readAsText(file.uri) }),
  // Nothing to remove: the files are in their addresses.
  clearKept: async () => {},
  async toForm({ uri, name, type }) {
    const form = new FormData();
    form.append('file', new Blob([await read(uri)], { type }), encodeURIComponent(name));
    return form;
  },
};
