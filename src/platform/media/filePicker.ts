import { getDocumentAsync } from 'expo-document-picker';
import type { LocalFile } from '../storage/files';

/** Lets the user pick one file of any kind. Undefined when the user picks none. */
export async function pickFile(): Promise<LocalFile | undefined> {
  // A copy would be made while the app stands still, also of a video that is far too large to send.
  const [file] = (await getDocumentAsync({ copyToCacheDirectory: false })).assets ?? [];
  return (
    file && {
      uri: file.uri,
      name: file.name,
      type: file.mimeType ?? 'application/octet-stream',
      size: file.size,
    }
  );
}
