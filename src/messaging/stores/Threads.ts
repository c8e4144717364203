import type { CreatedThread, FirstMessage, Id } from 'core-client';
import { runInAction } from 'mobx';
import { parseJid } from '../../app/addresses/persistedJid';
import { NEW_SUBTOPIC_ID } from '../../app/appConstants';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import { fill, toRecord } from '../../app/state/model';
import { StorePart } from '../../app/stores/StorePart';
import type { ConversationsStore } from '../ConversationsStore';
import type { AnyConversation } from '../conversations/AnyConversation';
import { Conversation } from '../conversations/Conversation';
import type { ConversationChannel } from '../conversations/conversationChannel';
import { AckStatus } from '../messages/ackStatus';
import { Message } from '../messages/Message';
import type { MessageReference } from '../messages/MessageReference';

/** Begins subtopics and internal notes, and knows which subtopics the user follows. */
export class Threads extends StorePart<
  ConversationsStore,
  'appendConversations' | 'getConversationById' | 'sender' | 'subTopics'
> {
  /** The subtopic of a message as it looks before anybody has answered. It gets its place here with the first answer. */
  initSubtopic(group: Conversation, message: Message): Conversation {
    const subtopic = Conversation.deserialize({
      id: NEW_SUBTOPIC_ID,
      jid: parseJid(`${NEW_SUBTOPIC_ID}@${group.jid?.domain}`),
      type: 'thread',
      creatorJid: parseJid(message.from ?? ''),
      parentConversationId: group.id,
      parentConversationMsgId: message.messageId,
      isExploited: true,
      isLoaded: true,
    });
    // What is done with it in the subtopic, such as translating it, is not to show in the group.
    const copy = new Message();
    fill(copy, toRecord(message));
    // If it waits to be sent, the group sends it: from here it would go to a subtopic that nobody knows yet.
    copy.acknowledged = AckStatus.ACKNOWLEDGED;
    subtopic.addMessage({ message: copy, ignoreUnreadCounter: true });
    return subtopic;
  }

  /** Creates a subtopic, or a note, with its first message if there is one. An empty message creates nothing. */
  async createSubConversation(
    parent: AnyConversation,
    parentMessageId: Id | undefined,
    message?: {
      id?: Id;
      body: string;
      references?: readonly MessageReference[];
      channel?: ConversationChannel;
    },
  ): Promise<{ messageId?: Id; subConversation?: Conversation }> {
    if (message && !message.body.trim() && !message.references) {
      return {};
    }
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const references = (message?.references ?? []).map((reference) => reference.serializeToXMPP());
    const created = await this.askForSubConversation(
      parent,
      parentMessageId,
      message && { id: message.id, body: message.body, references, acknowledgedStatus: AckStatus.SENT },
    );
    userStore.throwIfOtherUser(session);
    const { conv_id: id, conv_jid: jid, message_id: messageId } = created;
    const type = parent.isCSG ? 'note' : 'thread';
    return runInAction(() => {
      this.store.appendConversations([
        Conversation.deserialize({
          id,
          jid,
          type,
          creatorJid: parseJid(userStore.jid),
          parentConversationId: parent.id,
          parentConversationMsgId: parentMessageId,
          people: [{ jid: userStore.jid, affiliation: 'owner' }],
          isExploited: true,
          isLoaded: true,
        }),
      ]);
      const subConversation = this.store.getConversationById(id)!;
      if (message && messageId) {
        const first = Message.deserialize({
          convId: id,
          convJid: jid.bare,
          convType: type,
          csgId: parent.csgId,
          messageId,
          timestampRaw: Date.now(),
          from: userStore.jid,
          body: message.body,
          references,
          channel: message.channel,
          acknowledgedStatus: AckStatus.SENT,
        });
        this.store.sender.applyEarlyAcknowledgement(first);
        subConversation.addMessage({ message: first });
      }
      return { messageId, subConversation };
    });
  }

  private async askForSubConversation(
    parent: AnyConversation,
    parent_msg: Id | undefined,
    message: FirstMessage | undefined,
  ): Promise<CreatedThread> {
    const chat = await getChatClient();
    const request = { parent_conv: parent.id, message };
    return parent.isCSG
      ? chat.CSG.createInternalNote({ ...request, parent_msg, to: this.stores.accountStore.teamJid ?? '' })
      : chat.createThread({
          ...request,
          parent_msg: parent_msg ?? '',
          to: parent.jid?.bare ?? '',
          private: true,
        });
  }

  /** Those that the user follows make their groups unread, also with an answer that is yet to come. */
  async initializeMuteSettingsOfSubTopics(): Promise<void> {
    await this.loadMuteSettings(this.store.subTopics);
  }

  async initializeSubTopicsMuteSettingsForGroupConversation(group: Conversation): Promise<void> {
    if (group.isGroup) {
      await this.loadMuteSettings(group.renderedSubConversations);
    }
  }

  /** Never fails. */
  private loadMuteSettings(subTopics: readonly Conversation[]): Promise<void> {
    return untilAnswered(async () => {
      const stale = subTopics.filter(({ isMuteSettingStale }) => isMuteSettingStale);
      if (!stale.length) {
        return;
      }
      const { Conversations } = await getCoreClient();
      const settings = await Conversations.getSubTopicsNotificationsSettings(stale.map(({ id }) => id));
      runInAction(() => {
        for (const [id, { push_notifications }] of Object.entries(settings)) {
          this.store.getConversationById(id)?.setMuted(!push_notifications);
        }
      });
    });
  }

  resetState(): void {}
}
