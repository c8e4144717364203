import { files, type LocalFile } from '../../platform/storage/files';
import type { ConversationBase } from '../conversations/ConversationBase';
import type { CsgConversation } from '../conversations/CsgConversation';

/** The form in which a file goes up to the service, which keeps a customer's files apart for each group. */
export async function makeUploadForm(file: LocalFile, conversation: ConversationBase): Promise<FormData> {
  const { csgId } = conversation as Partial<CsgConversation>;
  const form = await files.toForm(file);
  if (csgId) {
    form.append('csgId', csgId);
  }
  return form;
}
