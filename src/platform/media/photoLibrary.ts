import {
  Asset,
  AssetField,
  getPermissionsAsync,
  MediaType,
  Query,
  requestPermissionsAsync,
} from 'expo-media-library';
import type { LocalFile } from '../storage/files';
import { toCommonForm } from './commonForm';

/** A photo as the library shows it; its file may lie in the cloud. */
export interface LibraryPhoto {
  /** What a picture element takes. */
  uri: string;
  name: string;
}

interface PhotoPage {
  photos: LibraryPhoto[];
  /** Where the next page begins; missing after the last. */
  next?: number | undefined;
}

export interface PhotoLibrary {
  /** The phone's photos, the newest first. */
  getPage(count: number, start?: number): Promise<PhotoPage>;
  /** The photo's own file, in a form that others can see. */
  getFile(photo: LibraryPhoto): Promise<LocalFile>;
}

export const photoLibrary: PhotoLibrary = {
  async getPage(count, start = 0) {
    // Whoever shows the app only some photos would have to choose them anew for each page.
    if (!(await getPermissionsAsync(false, ['photo'])).granted) {
      await requestPermissionsAsync(false, ['photo']);
    }
    const found = await new Query()
      .eq(AssetField.MEDIA_TYPE, MediaType.IMAGE)
      .orderBy({ key: AssetField.CREATION_TIME, ascending: false })
      .offset(start)
      .limit(count + 1)
      .exe();
    const answers = await Promise.allSettled(
      found.slice(0, count).map(async (photo) => ({ uri: photo.id, name: await photo.getFilename() })),
    );
    // One that was deleted just now doesn't take the others with it.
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
