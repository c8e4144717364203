import { getDocumentAsync } from 'expo-document-picker';
import type { LocalFile } from '../storage/files';

/** Lets the user pick one file of any kind. Undefined when the user picks none. */
export async function pickFile(): Promise<LocalFile | undefined> {
  // Without a copy: the app would freeze during the copying, even for a video that is too large to send.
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
