/*
 * Tests kept files against a simulated disk, a map from address to content. Files and folders
 * share one mocked class, and the app's folder is read from `mockPaths` at each use, so the test
 * can move it.
 */
import { files } from './files';

// The test needs the real module instead of its mock.
jest.unmock('./files');

/** The phone's disk. Like the native code, it refuses operations that could lose data. */
const mockDisk = new Map<string, string>();
/**
 * Jest lets a mock's factory use outer variables only if their names start with "mock".
 */
const mockPaths = { app: 'file:///apps/1' };

jest.mock('expo-file-system', () => {
  class Place {
    uri: string;
    constructor(...parts: (string | Place)[]) {
      this.uri = parts.map((part) => (typeof part === 'string' ? part : part.uri)).join('/');
    }
    get exists() {
      return mockDisk.has(this.uri);
    }
    create() {
      mockDisk.set(this.uri, 'folder');
    }
    get name() {
      return this.uri.slice(this.uri.lastIndexOf('/') + 1);
    }
    list() {
      const paths = [...mockDisk.keys()].filter((path) => path.startsWith(`${this.uri}/`));
      return paths.map((path) => new Place(path));
    }
    delete() {
      if (!this.exists) {
        throw new Error(`${this.uri} does not exist`);
      }
      for (const path of mockDisk.keys()) {
        // The slashes at both ends match the place itself and its content, but not a neighbour:
        // "a/1" matches "a/1/b" and not "a/10".
        if (`${path}/`.startsWith(`${this.uri}/`)) {
          mockDisk.delete(path);
        }
      }
    }
    async copy({ uri }: Place) {
      const content = await this.bytes();
      // `keep` has to create the folder first and choose a new name for each copy.
      if (mockDisk.has(uri) || !mockDisk.has(uri.slice(0, uri.lastIndexOf('/')))) {
        throw new Error('The file is there already, or its folder is not');
      }
      mockDisk.set(uri, content);
    }
    async bytes() {
      if (!this.exists) {
        throw new Error(`${this.uri} does not exist`);
      }
      return mockDisk.get(this.uri)!;
    }
    info() {
      return { exists: this.exists, size: mockDisk.get(this.uri)?.length };
    }
  }
  const Paths = {
    get document() {
      return new Place(mockPaths.app, 'documents');
    },
  };
  return { Directory: Place, File: Place, Paths };
});

const photo = { uri: 'content://photos/1', name: 'a.jpg', type: 'image/jpeg' };

test('an unsent file exists until it is removed, even if the system cleans up or moves the app’s files', async () => {
  mockDisk.set(photo.uri, 'bytes');
  const kept = await files.keep(photo);
  // The same photo again: each copy needs an address of its own, so that removing one leaves the
  // other.
  const other = await files.keep(photo);
  expect(kept).toMatchObject({ name: 'a.jpg', type: 'image/jpeg' });
  mockDisk.delete(photo.uri);
  // An update of the app on iOS moves its files.
  for (const [path, content] of [...mockDisk]) {
    // The loop runs over a copy of the entries, since the map would visit each entry that is added
    // again, without end.
    mockDisk.delete(path);
    mockDisk.set(path.replace('apps/1', 'apps/2'), content);
  }
  mockPaths.app = 'file:///apps/2';

  // The old address still works because it holds only the file's name. The content "bytes" has 5
  // characters, hence the size.
  expect(await files.getSize(kept.uri)).toBe(5);
  // The replaced `append` records the part as it was passed, so its `bytes` can be called as
  // `fetch` would.
  const append = jest.spyOn(FormData.prototype, 'append').mockImplementation();
  await files.toForm(kept);
  const part = append.mock.lastCall![1] as unknown as { bytes(): Promise<string> };
  expect(await part.bytes()).toBe('bytes');

  await files.remove(kept.uri);
  await expect(files.getSize(kept.uri)).rejects.toThrow();
  expect(await files.getSize(other.uri)).toBe(5);
  await files.clearKept([other.uri]);
  expect(await files.getSize(other.uri)).toBe(5);
  await files.clearKept();
  await expect(files.getSize(other.uri)).rejects.toThrow();
  // Now the folder is missing as well, as before the first kept file, and clearing must still
  // succeed.
  mockDisk.clear();
  await files.clearKept();
});
