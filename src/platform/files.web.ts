import type { Files } from './files';

async function read(uri: string): Promise<Blob> {
  return (await fetch(uri)).blob();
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
