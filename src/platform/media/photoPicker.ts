import {
  type ImagePickerResult,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';
import type { LocalFile } from '../storage/files';

function photoOf({ assets }: ImagePickerResult): LocalFile | undefined {
  const [photo] = assets ?? [];
  return (
    photo && {
      uri: photo.uri,
      name: photo.fileName ?? '',
      type: photo.mimeType ?? 'image/jpeg',
      size: photo.fileSize,
    }
  );
}

/** Both yield undefined when the user closes them without a photo. */
export const photoPicker = {
  /** The photo doesn't go into the phone's library. */
  async takePhoto(): Promise<LocalFile | undefined> {
    const { granted } = await requestCameraPermissionsAsync();
    return granted ? photoOf(await launchCameraAsync()) : undefined;
  },
  choosePhoto: async (): Promise<LocalFile | undefined> => photoOf(await launchImageLibraryAsync()),
};
