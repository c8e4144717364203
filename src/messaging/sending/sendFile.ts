/*
 * Takes a chosen file, has it kept, builds the upload form from the kept one and hands both to the
 * store that holds the conversation. Unlike for a text, the recipient is not made ready here.
 */
import { outgoingWork } from '../../app/connection/outgoingWork';
import { createCustomError } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { files, type LocalFile } from '../../platform/storage/files';
import type { AnyConversation } from '../conversations/AnyConversation';
import { makeUploadForm } from '../files/makeUploadForm';
import { fileMessages } from '../files/texts';
import { storeOf } from '../storeOf';
import { throwIfTaken } from './getRecipient';

/** Sends a file from any conversation to whoever a text would reach. */
export async function sendFile(conversation: AnyConversation, chosen: LocalFile): Promise<void> {
  // Called without `seen`, this refuses a customer's conversation whenever `canTakeOver` is set,
  // before anything is kept.
  throwIfTaken(conversation);
  const { userStore } = StoreAwareModel.stores;
  const session = userStore.uniqueLocalId;
  const { file, formData } = await outgoingWork.during(async () => {
    const file = await keep(chosen);
    return { file, formData: await makeUploadForm(file, conversation) };
  });
  // Keeping the file and building the form take time, in which somebody else may have signed in;
  // the file must not go out in their name.
  userStore.throwIfOtherUser(session);
  await storeOf(conversation).sendFileMessage({ formData, fileName: file.name, conversation, file });
  conversation.indicateParticipantTyping(false).catch(() => {});
}

async function keep(chosen: LocalFile): Promise<LocalFile> {
  try {
    return await files.keep(chosen);
  } catch (error) {
    console.error("The file can't be kept", error);
    throw createCustomError({ detail: intl.formatMessage(fileMessages.notKept) });
  }
}
