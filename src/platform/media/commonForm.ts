import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import type { LocalFile } from '../storage/files';

/** In pixels. The largest photos of phones would otherwise be too large to send. */
const LONGEST_SIDE = 4096;

/** Converts a HEIC photo, which most browsers can't show, to JPEG. Other photos are unchanged. */
export async function toCommonForm(photo: LocalFile): Promise<LocalFile> {
  if (!/^image\/hei[cf]$/.test(photo.type)) {
    return photo;
  }
  try {
    const limits = { maxWidth: LONGEST_SIDE, maxHeight: LONGEST_SIDE };
    const source = ImageManipulator.manipulate(photo.uri, limits);
    const image = await source.renderAsync();
    const { uri } = await image.saveAsync({ format: SaveFormat.JPEG, compress: 0.8 });
    // Both keep the whole picture in memory.
    source.release();
    image.release();
    return { uri, name: photo.name.replace(/\.\w+$/, '.jpg'), type: 'image/jpeg' };
  } catch (error) {
    // Fallback: the original, which the recipients can still download.
    console.error(error);
    return photo;
  }
}
