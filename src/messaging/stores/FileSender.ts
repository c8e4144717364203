import type { FileRecord, Id } from 'core-client';
import { runInAction } from 'mobx';
import { DEFAULT_FILE_MESSAGE_BODY } from '../../app/appConstants';
import { againOnReturn } from '../../app/connection/againOnReturn';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { outgoingWork } from '../../app/connection/outgoingWork';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { makeLocalId } from '../../app/localId';
import { getChatClient } from '../../app/session/coreClient';
import { StorePart } from '../../app/stores/StorePart';
import { flushDocuments } from '../../app/stores/savedDocuments';
import { randomUUID } from '../../platform/device/randomUUID';
import { files, type LocalFile } from '../../platform/storage/files';
import type { AnyConversation } from '../conversations/AnyConversation';
import type { SeenCase } from '../conversations/CsgConversation';
import { FileReference } from '../files/FileReference';
import { makeUploadForm } from '../files/makeUploadForm';
import { ACK_MAX_RESPONSE_TIME_TIMEOUT, AckStatus } from '../messages/ackStatus';
import { Message, TEMPORARY_MESSAGE_ID } from '../messages/Message';
import { getRecipient, throwIfTaken } from '../sending/getRecipient';
import type { ConversationsStoreBase } from './ConversationsStoreBase';
import type { OutgoingInput } from './MessageSender';

/** Uploads files and sends them as messages. One that could not be sent stays, with a way to send it again. */
export class FileSender<Kind extends AnyConversation> extends StorePart<
  ConversationsStoreBase<Kind>,
  'appendConversations' | 'createMessage' | 'getPresent'
> {
  async sendFileMessage({
    formData,
    fileName,
    conversation: given,
    file,
  }: {
    formData: FormData;
    fileName: string;
    conversation: Kind;
    /** The copy on the phone, from which the file can be sent again after a failure. */
    file: LocalFile;
  }): Promise<true> {
    const conversation = this.store.getPresent(given);
    const temporaryMessage = this.makeTemporaryFileMessage(fileName, conversation);
    temporaryMessage.localFile = file;
    temporaryMessage.acknowledged = AckStatus.SENT;
    temporaryMessage.isUploading = true;
    runInAction(() => {
      conversation.addMessage({ message: temporaryMessage });
      // It is kept, also in a chat that the service doesn't know yet. A new subtopic comes with its first answer.
      if (!conversation.isSubtopic) {
        this.store.appendConversations([conversation]);
      }
    });
    flushDocuments();
    await this.upload(conversation, temporaryMessage, { formData });
    return true;
  }

  /** A file that could not be sent, or that was on its way when the app ended. */
  async resendFile(conversation: Kind, message: Message): Promise<void> {
    const { isCutOff, isUploading } = message;
    message.acknowledged = AckStatus.RESEND;
    if (!isUploading) {
      message.isUploading = true;
      await this.upload(conversation, message, { isCutOff });
    }
  }

  private async upload(
    conversation: Kind,
    temporaryMessage: Message,
    { formData, isCutOff }: { formData?: FormData; isCutOff?: boolean },
  ): Promise<void> {
    const sentAt = Date.now();
    // An upload takes as long as it needs, but without a connection the user is told, though it may still succeed.
    const lookout = setInterval(() => {
      const isTold = temporaryMessage.acknowledged === AckStatus.ACKNOWLEDGE_TIME_OUT;
      if (isTold === ConnectionStore.connectedOverXMPP) {
        temporaryMessage.acknowledged = isTold ? AckStatus.RESEND : AckStatus.ACKNOWLEDGE_TIME_OUT;
      }
    }, ACK_MAX_RESPONSE_TIME_TIMEOUT);
    const given: AnyConversation = conversation;
    const seen = given.isCSG ? given.seen : undefined;
    const upload = () => this.uploadOnce(conversation, temporaryMessage, { formData, seen });
    try {
      const { file, recipient } = await againOnReturn(
        () => outgoingWork.during(upload),
        () => this.stores.unsentStore.isInTime(sentAt),
        isCutOff,
      ).finally(() => clearInterval(lookout));
      const isHere = recipient === conversation;
      const input = {
        // Duplicate: the app may end before it has saved that the file has left.
        id: temporaryMessage.messageId!.slice(TEMPORARY_MESSAGE_ID.length),
        onKept() {
          if (isHere) {
            // The sent message stands in its place.
            files.remove(temporaryMessage.localFile!.uri).catch(console.error);
          } else {
            conversation.removeMessage(temporaryMessage);
          }
        },
      };
      await this.sendFile(file, recipient, isHere ? temporaryMessage : undefined, input);
    } catch (error) {
      // With an id the message was sent; only the new conversation, which it begins, has not come yet.
      if (!(error as { messageId?: Id }).messageId) {
        temporaryMessage.acknowledged = AckStatus.ACKNOWLEDGE_TIME_OUT;
      }
      throw error;
    } finally {
      temporaryMessage.isUploading = false;
    }
  }

  private async uploadOnce(
    conversation: Kind,
    { localFile }: Message,
    { formData, seen }: { formData: FormData | undefined; seen: SeenCase | undefined },
  ) {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const recipient = await getRecipient(conversation, { seen });
    const form = formData ?? (await makeUploadForm(localFile!, conversation));
    userStore.throwIfOtherUser(session);
    const file = await userStore.ask(({ Conversations }) => Conversations.uploadFile(form, recipient.id));
    throwIfTaken(recipient, seen);
    return { file, recipient };
  }

  /** Shown while the file is on its way. */
  private makeTemporaryFileMessage(fileName: string, { id, jid, type }: Kind): Message {
    const message = Message.deserialize({
      convId: id,
      convJid: jid?.bare,
      convType: type,
      messageId: TEMPORARY_MESSAGE_ID + randomUUID(),
      timestampRaw: Date.now(),
      from: this.stores.userStore.jid,
      body: fileName,
    });
    const extension = fileName.split('.').at(-1);
    message.references = [new FileReference({ id: makeLocalId('temp-ref-'), name: fileName, extension })];
    return message;
  }

  sendFile(
    file: FileRecord,
    conversation: Kind,
    temporaryMessage?: Message,
    options?: Pick<OutgoingInput, 'id' | 'onKept'>,
  ): Promise<Id> {
    const { id, type, name, size, extension, resolutions, original_resolution, url } = file;
    const reference = new FileReference({
      id,
      fileType: type,
      name,
      size,
      extension,
      resolutions,
      originalResolution: original_resolution,
      url,
    });
    const input = {
      ...options,
      body: DEFAULT_FILE_MESSAGE_BODY,
      from: this.stores.userStore.jid,
      references: [reference],
    };
    return this.store.createMessage(conversation, input, temporaryMessage);
  }

  /** Tells the service the file's name once it has the message. Nobody waits for it. */
  sendFileMetadata({ id, jid, isCSG, isGroup }: Kind, message: Message | undefined): void {
    const file = message?.references.find((reference) => reference instanceof FileReference);
    if (!file || !message?.isSentByMe) {
      return;
    }
    const metadata = {
      conv_id: id,
      conv_jid: jid?.bare ?? '',
      is_csg_or_group: isCSG || isGroup,
      message_archive_id: message.archiveId!,
      file_name: file.name,
    };
    untilAnswered(async () => {
      const chat = await getChatClient();
      await chat.setFileMetadata(metadata);
    });
  }

  resetState(): void {
    files.clearKept(this.stores.unsentStore.fileAddresses).catch(console.error);
  }
}
