import {
  getPendingResultAsync,
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';
import type { LocalFile } from '../storage/files';
import { toCommonForm } from './commonForm';

/** The size would be the original's, which may have become smaller. */
function photoOf({ assets }: ImagePickerResult): Promise<LocalFile> | undefined {
  const [photo] = assets ?? [];
  return (
    photo &&
    toCommonForm({ uri: photo.uri, name: photo.fileName ?? '', type: photo.mimeType ?? 'image/jpeg' })
  );
}

/** All yield undefined when there is no photo, as when the user closes the camera or the library without one. */
export const photoPicker = {
  /** The photo doesn't go into the phone's library. */
  async takePhoto(): Promise<LocalFile | undefined> {
    // At full quality an iPhone's photos can be too large to send.
    const { granted } = await requestCameraPermissionsAsync();
    return granted ? photoOf(await launchCameraAsync({ quality: 0.8 })) : undefined;
  },
  choosePhoto: async (): Promise<LocalFile | undefined> => photoOf(await launchImageLibraryAsync()),
  /** The last one, if Android has ended the app while the camera or the library was open. It is told only once. */
  async getLostPhoto(): Promise<LocalFile | undefined> {
    const result = await getPendingResultAsync();
    return result && 'assets' in result ? photoOf(result) : undefined;
  },
};
