import type { Files } from './files';

/** A file that was deleted since the user has picked it can't be read. */
async function read(uri: string): Promise<Blob> {
  const response = await fetch(uri).catch(() => Promise.reject(new Error('There is no such file')));
  return response.blob();
}

export const files: Files = {
  getSize: async (uri) => (await read(uri)).size,
  remove: async (uri) => URL.revokeObjectURL(uri),
  async toForm({ uri, name, type }) {
    const form = new FormData();
    form.append('file', new Blob([await read(uri)], { type }), encodeURIComponent(name));
    return form;
  },
};
