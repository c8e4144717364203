/*
 * Simulates the phone's files by their sizes alone, so a test adds a file by setting its size.
 */
import type { Files, LocalFile } from '../files';

/** The sizes of the files on the phone, by address. */
export const fileSizes = new Map<string, number>();

export const files = {
  async getSize(uri) {
    const size = fileSizes.get(uri);
    // Compared with undefined, since an empty file has the valid size 0.
    if (size === undefined) {
      throw new Error('There is no such file');
    }
    return size;
  },
  remove: jest.fn(async (uri: string) => void fileSizes.delete(uri)),
  keep: jest.fn(async (file: LocalFile) => file),
  clearKept: jest.fn(async (_spared?: readonly string[]) => {}),
  async toForm({ name, type }: LocalFile) {
    const form = new FormData();
    form.append('file', new Blob(['bytes'], { type }), encodeURIComponent(name));
    return form;
  },
} satisfies Files;
