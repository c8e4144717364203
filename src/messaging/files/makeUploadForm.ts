import { files, type LocalFile } from '../../platform/storage/files';
import type { AnyConversation } from '../conversations/AnyConversation';

/** The form in which a file goes up to the service, which keeps a customer's files apart for each group. */
export async function makeUploadForm(file: LocalFile, { csgId }: AnyConversation): Promise<FormData> {
  const form = await files.toForm(file);
  if (csgId) {
    form.append('csgId', csgId);
  }
  return form;
}
