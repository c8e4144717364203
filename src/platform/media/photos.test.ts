/*
 * Runs the real photo library and photo picker against mocked Expo modules. `mockLibrary` answers
 * the queries, `mockFetched` notes whose file was loaded, and `mockCanConvert` and `mockPicked`
 * decide how a conversion or a pick turns out. The tests change this shared state as they go, so
 * their steps depend on the order.
 */
import { photoLibrary } from './photoLibrary';
import { photoPicker } from './photoPicker';

jest.unmock('./photoLibrary').unmock('./photoPicker');

/** An iPhone's photo library, as the native code returns it: a photo's file may have to be loaded from the cloud. */
const mockLibrary = [
  { id: 'ph://1', name: 'IMG_1.HEIC' },
  { id: 'ph://2', name: 'Plan.PNG' },
  { id: 'ph://3', name: '' },
  { id: 'ph://4', name: 'a.jpg' },
];
/**
 * Filled by `getUri` and by a successful `renderAsync`, but not by `getFilename`, so it stays
 * empty as long as photos are only listed.
 */
const mockFetched: string[] = [];
let mockCanConvert = true;
let mockPicked: object | null = null;

jest.mock('expo-media-library', () => {
  class Asset {
    id: string;
    constructor(id: string) {
      this.id = id;
    }
    async getFilename() {
      const { name } = mockLibrary.find(({ id }) => id === this.id)!;
      return name || Promise.reject(new Error('It was deleted just now'));
    }
    async getUri() {
      mockFetched.push(this.id);
      return this.id.replace('ph://', 'file:///DCIM/');
    }
  }
  class Query {
    private from = 0;
    private count = 0;
    eq = () => this;
    orderBy = () => this;
    /**
     * Yields the same query, since the calls are chained and `exe` reads `from` and `count` at the
     * end.
     */
    offset = (from: number) => Object.assign(this, { from });
    limit = (count: number) => Object.assign(this, { count });
    exe = async () => mockLibrary.slice(this.from, this.from + this.count).map(({ id }) => new Asset(id));
  }
  const getPermissionsAsync = async () => ({ granted: true });
  return { Asset, Query, AssetField: {}, MediaType: {}, getPermissionsAsync };
});
jest.mock('expo-image-manipulator', () => ({
  SaveFormat: { JPEG: 'jpeg' },
  ImageManipulator: {
    manipulate: (uri: string) => ({
      release() {},
      async renderAsync() {
        if (!mockCanConvert) {
          throw new Error('Could not load the image');
        }
        mockFetched.push(uri);
        return { saveAsync: async () => ({ uri: 'file:///cache/1.jpg' }), release() {} };
      },
    }),
  },
}));
jest.mock('expo-image-picker', () => ({
  launchImageLibraryAsync: async () => ({ canceled: !mockPicked, assets: mockPicked && [mockPicked] }),
  getPendingResultAsync: async () => null,
}));

test('photos are listed without loading their files, and the chosen one is converted', async () => {
  const { photos, next } = await photoLibrary.getPage(3);
  expect(photos).toEqual([
    { uri: 'ph://1', name: 'IMG_1.HEIC' },
    { uri: 'ph://2', name: 'Plan.PNG' },
  ]);
  // From 3 on there is one photo, not more than the 3 asked for, so there is no next page.
  expect(await photoLibrary.getPage(3, next)).toMatchObject({ photos: [{ name: 'a.jpg' }], next: undefined });
  expect(mockFetched).toEqual([]);

  const [apples, plan] = await Promise.all(photos.map(photoLibrary.getFile));
  expect(apples).toEqual({ uri: 'file:///cache/1.jpg', name: 'IMG_1.jpg', type: 'image/jpeg' });
  expect(plan).toEqual({ uri: 'file:///DCIM/2', name: 'Plan.PNG', type: 'image/png' });
  // Sorted, because the two files are loaded at the same time and either may come first.
  expect(mockFetched.sort()).toEqual(['ph://1', 'ph://2']);

  // When the conversion fails, the photo is still delivered: with its own name and type, and the
  // file address from `getUri`.
  mockCanConvert = false;
  jest.spyOn(console, 'error').mockImplementation();
  const original = { uri: 'file:///DCIM/1', name: 'IMG_1.HEIC', type: 'image/heic' };
  expect(await photoLibrary.getFile(photos[0]!)).toEqual(original);
});

test('a picked photo is converted, too', async () => {
  // The test before has left it false.
  mockCanConvert = true;
  mockPicked = {
    uri: 'file:///cache/a.heic',
    fileName: 'a.heic',
    mimeType: 'image/heic',
    fileSize: 20_000_000,
  };
  expect(await photoPicker.choosePhoto()).toMatchObject({ name: 'a.jpg', type: 'image/jpeg' });
  mockPicked = null;
  expect(await photoPicker.choosePhoto()).toBeUndefined();
  expect(await photoPicker.getLostPhoto()).toBeUndefined();
});
