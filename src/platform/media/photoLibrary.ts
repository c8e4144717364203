import {
  AssetField,
  getPermissionsAsync,
  MediaType,
  Query,
  requestPermissionsAsync,
} from 'expo-media-library';
import type { LocalFile } from '../storage/files';

interface PhotoPage {
  photos: LocalFile[];
  /** Where the next page begins; missing after the last. */
  next?: number | undefined;
}

export interface PhotoLibrary {
  /** The phone's photos, the newest first. */
  getPage(count: number, start?: number): Promise<PhotoPage>;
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
      found.slice(0, count).map(async (photo) => {
        const [uri, name] = await Promise.all([photo.getUri(), photo.getFilename()]);
        return { uri, name, type: typeOf(name) };
      }),
    );
    // Without a connection a photo that lies in the cloud alone can't be had; the others can.
    const photos = answers.flatMap((answer) => (answer.status === 'fulfilled' ? [answer.value] : []));
    return { photos, next: found.length > count ? start + count : undefined };
  },
};

function typeOf(name: string): string {
  const extension = name.split('.').pop()!.toLowerCase();
  return `image/${extension === 'jpg' ? 'jpeg' : extension}`;
}
