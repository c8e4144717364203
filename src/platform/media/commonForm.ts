import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import type { LocalFile } from '../storage/files';

/** Pixels; the largest photos of phones would else be too large to send. */
const LONGEST_SIDE = 4096;

/** The photo, if its form is one that most browsers can't show, as one that everybody can see. */
export async function toCommonForm(photo: LocalFile): Promise<LocalFile> {
  if (!/^image\/hei[cf]$/.test(photo.type)) {
    return photo;
  }
  try {
    const limits = { maxWidth: LONGEST_SIDE, maxHeight: LONGEST_SIDE };
    const source = ImageManipulator.manipulate(photo.uri, limits);
    const image = await source.renderAsync();
    const { uri } = await image.saveAsync({ format: SaveFormat.JPEG, compress: 0.8 });
    // Each holds the whole picture in memory.
    source.release();
    image.release();
    return { uri, name: photo.name.replace(/\.\w+$/, '.jpg'), type: 'image/jpeg' };
  } catch (error) {
    // Whoever gets it can still download it.
    console.error(error);
    return photo;
  }
}
