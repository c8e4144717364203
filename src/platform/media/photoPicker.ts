import {
  getPendingResultAsync,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';
import type { LocalFile } from '../storage/files';
import { toCommonForm } from './commonForm';

/** Without the size, which is the original's, and wrong after a conversion. */
function photoOf({ assets }: ImagePickerResult): Promise<LocalFile> | undefined {
  const [photo] = assets ?? [];
  return (
    photo &&
    toCommonForm({ uri: photo.uri, name: photo.fileName ?? '', type: photo.mimeType ?? 'image/jpeg' })
  );
}

/** Yields undefined when the user closes the camera or the picker without a photo. */
export const photoPicker = {
  /** The photo isn't saved in the phone's library. */
  async takePhoto(): Promise<LocalFile | undefined> {
    // At full quality an iPhone's photos can be too large to send.
    const { granted } = await requestCameraPermissionsAsync();
    return granted ? photoOf(await launchCameraAsync({ quality: 0.8 })) : undefined;
  },
  choosePhoto: async (): Promise<LocalFile | undefined> => photoOf(await launchImageLibraryAsync()),
  /** The last photo, if Android has ended the app while the camera or the picker was open. It is only returned once. */
  async getLostPhoto(): Promise<LocalFile | undefined> {
    const result = await getPendingResultAsync();
    return result && 'assets' in result ? photoOf(result) : undefined;
  },
};
