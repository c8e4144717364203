import {
  Asset,
  AssetField,
  getPermissionsAsync,
  MediaType,
  Query,
  requestPermissionsAsync,
} from 'expo-media-library';
import { Platform } from 'react-native';
import type { LocalFile } from '../storage/files';
import { toCommonForm } from './commonForm';

/** A photo in the library; its file may be in the cloud. */
export interface LibraryPhoto {
  /** The address for an image component. */
  uri: string;
  name: string;
}

interface PhotoPage {
  photos: LibraryPhoto[];
  /** The start of the next page; undefined after the last. */
  next?: number | undefined;
}

export interface PhotoLibrary {
  /** The phone's photos, the newest first. */
  getPage(count: number, start?: number): Promise<PhotoPage>;
  /** Loads the photo's file, in a format that everybody can open. */
  getFile(photo: LibraryPhoto): Promise<LocalFile>;
}

/** On Android, a photo is created on its camera's date, which most received pictures lack: they would come last. */
const SINCE = Platform.OS === 'android' ? AssetField.MODIFICATION_TIME : AssetField.CREATION_TIME;

export const photoLibrary: PhotoLibrary = {
  async getPage(count, start = 0) {
    // Without it, a user who has shared only some photos would be asked to select them for each page.
    if (!(await getPermissionsAsync(false, ['photo'])).granted) {
      await requestPermissionsAsync(false, ['photo']);
    }
    const found = await new Query()
      .eq(AssetField.MEDIA_TYPE, MediaType.IMAGE)
      .orderBy({ key: SINCE, ascending: false })
      .offset(start)
      .limit(count + 1)
      .exe();
    const answers = await Promise.allSettled(
      found.slice(0, count).map(async (photo) => ({ uri: photo.id, name: await photo.getFilename() })),
    );
    // A photo that was just deleted doesn't affect the others.
    const photos = answers.flatMap((answer) => (answer.status === 'fulfilled' ? [answer.value] : []));
    return { photos, next: found.length > count ? start + count : undefined };
  },
  async getFile({ uri, name }) {
    const shown = { uri, name, type: typeOf(name) };
    const file = await toCommonForm(shown);
    return file === shown ? { ...shown, uri: await new Asset(uri).getUri() } : file;
  },
};

function typeOf(name: string): string {
  const extension = name.split('.').pop()!.toLowerCase();
  return `image/${extension === 'jpg' ? 'jpeg' : extension}`;
}
