import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { files, type LocalFile } from '../../platform/storage/files';
import type { AnyConversation } from '../conversations/AnyConversation';
import { makeUploadForm } from '../files/makeUploadForm';
import { storeOf } from '../storeOf';

/** Sends a file from any conversation to whoever a text would reach. */
export async function sendFile(conversation: AnyConversation, chosen: LocalFile): Promise<void> {
  const { userStore } = StoreAwareModel.stores;
  const session = userStore.uniqueLocalId;
  const file = await files.keep(chosen);
  const formData = await makeUploadForm(file, conversation);
  userStore.throwIfOtherUser(session);
  await storeOf(conversation).sendFileMessage({ formData, fileName: file.name, conversation, file });
  conversation.indicateParticipantTyping(false).catch(() => {});
}
