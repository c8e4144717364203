import { getDocumentAsync } from 'expo-document-picker';
import type { LocalFile } from '../storage/files';

/** Lets the user pick one file of any kind. Undefined when the user picks none. */
export async function pickFile(): Promise<LocalFile | undefined> {
  const [file] = (await getDocumentAsync()).assets ?? [];
  return (
    file && {
      uri: file.uri,
      name: file.name,
      type: file.mimeType ?? 'application/octet-stream',
      size: file.size,
    }
  );
}
