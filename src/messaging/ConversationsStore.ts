import type {
  Addr,
  Address,
  ChatClient,
  CreatedThread,
  Id,
  NotificationSettings,
  Occupant,
  Reference,
  RoomInfo,
} from 'core-client';
import { action, runInAction } from 'mobx';
import { parseJid } from '../app/addresses/persistedJid';
import { NEW_CONVERSATION_ID, NEW_SUBTOPIC_ID } from '../app/appConstants';
import { handleApiError } from '../app/errors/apiErrors';
import { getChatClient, getCoreClient } from '../app/session/coreClient';
import { fill, saved, toRecord } from '../app/state/model';
import { Conversation } from './conversations/Conversation';
import type { ConversationBase } from './conversations/ConversationBase';
import type { CsgConversation } from './conversations/CsgConversation';
import type { ConversationChannel } from './conversations/conversationChannel';
import { AckStatus } from './messages/ackStatus';
import { Message } from './messages/Message';
import type { MessageReference } from './messages/MessageReference';
import { conversationChanges } from './stores/ConversationChanges';
import { ConversationDownloads } from './stores/ConversationDownloads';
import { liveEvents } from './stores/liveEvents';
import type { IncomingConversation } from './stores/MessageReceiver';

interface HasJid {
  jid: Addr | null;
}

/** The user's chats and groups, with all that belongs to them. */
export class ConversationsStore extends ConversationDownloads {
  /** Nameless groups whose user doesn't want to be asked for a name any more. */
  @saved accessor closedGroupNameInputs: readonly Id[] = [];

  override init(): void {
    super.init();
    const { commonStore } = this.stores;
    this.activeConversationId = commonStore.initialRegularConversationId ?? this.activeConversationId;
    this.activeSubConversationId = commonStore.initialSubConversationId ?? this.activeSubConversationId;
    commonStore.initialRegularConversationId = null;
    commonStore.initialSubConversationId = null;
  }

  override setupEvents(chat: ChatClient): void {
    this.receiver.follow(chat, 'kv:');
    liveEvents.follow(chat, 'kv:groupchat:message', (message) => this.receiver.pushNewMessage(message));
    conversationChanges.follow(chat);
  }

  @action
  override resetState(): void {
    super.resetState();
    this.conversationsAmount = 0;
    this.closedGroupNameInputs = [];
  }

  // Opening

  /** The chat with one person, or a new group with several. */
  initOutgoingConversation(people: readonly HasJid[]): Promise<Conversation> {
    return people.length === 1
      ? Promise.resolve(this.initOutgoingOneToOneConversation(people[0]!))
      : this.initOutgoingGroupConversation(people);
  }

  /** A new chat gets its place here once its first message is answered. */
  initOutgoingOneToOneConversation({ jid }: HasJid): Conversation {
    return (
      this.getConversationByJid(jid) ??
      Conversation.deserialize({
        id: NEW_CONVERSATION_ID,
        jid: parseJid(jid ?? ''),
        type: 'chat',
        people: [{ jid: jid ?? '' }],
      })
    );
  }

  async initOutgoingGroupConversation(people: readonly HasJid[]): Promise<Conversation> {
    const { userStore } = this.stores;
    const { uniqueLocalId: session, jid: userJid } = userStore;
    const others = people
      .filter(({ jid }) => jid && jid !== userJid)
      .map(({ jid }) => ({ jid: jid!, affiliation: 'member' as const }));
    const chat = await getChatClient();
    const { from: jid } = await chat.createRoom('', others);
    userStore.throwIfOtherUser(session);
    const group = Conversation.deserialize({
      id: jid.local,
      jid,
      type: 'group',
      people: [...others, { jid: userJid, affiliation: 'owner' }],
      isExploited: true,
      isLoaded: true,
    });
    this.appendConversations([group]);
    return this.getConversationById(jid.local)!;
  }

  createNewOutgoingConversation(): Id {
    const conversation = Conversation.deserialize({
      id: NEW_CONVERSATION_ID,
      jid: parseJid(NEW_CONVERSATION_ID),
      type: 'chat',
      isExploited: true,
    });
    runInAction(() => {
      this.removeConversation(NEW_CONVERSATION_ID);
      this.appendConversations([conversation]);
    });
    return NEW_CONVERSATION_ID;
  }

  // Arriving

  override async initIncomingConversation(incoming: IncomingConversation): Promise<Conversation> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const { id, jid, isGroup } = incoming;
    const conversation = isGroup
      ? await this.initIncomingGroupConversation(id ?? jid.local, jid)
      : await this.initIncomingOneToOneConversation(incoming);
    // Before its first message is announced.
    await this.getConversationNotificationSettings(conversation);
    userStore.throwIfOtherUser(session);
    this.appendConversations([conversation]);
    return this.getConversationById(conversation.id)!;
  }

  private async initIncomingOneToOneConversation({ id, jid }: IncomingConversation): Promise<Conversation> {
    const { conversationPeopleStore } = this.stores;
    await conversationPeopleStore.getConversationPeopleDetailsByJid([jid.bare]).catch(() => {});
    const former = id ? [] : await this.downloadConversationsByMemberJid(jid.bare).catch(() => []);
    return Conversation.deserialize({
      // Until the list brings the id, the address is as good.
      id: id ?? former.find((other) => other.jid?.bare === jid.bare)?.id ?? jid.bare,
      jid: parseJid(jid.bare),
      type: 'chat',
      people: [{ jid: jid.bare }],
      isExploited: true,
    });
  }

  /** A room that somebody has written in: a group, or a subtopic or note, whose parent has to be here as well. */
  async initIncomingGroupConversation(id: Id, jid: Address): Promise<Conversation> {
    const { conversationPeopleStore, csgConversationsStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const { configuration, occupants } = await this.getRoomInfo(jid.bare);
    userStore.throwIfOtherUser(session);
    const { parent_conv_id, parent_conv_kind, parent_conv_host, parent_conv_msg_id } = configuration;
    if (!parent_conv_id) {
      await conversationPeopleStore.getConversationPeopleDetailsByJid(jidsOf(occupants));
      return Conversation.deserialize({
        id,
        jid: parseJid(jid.bare),
        type: 'group',
        people: occupants,
        name: configuration.roomname,
        isExploited: true,
        isLoaded: true,
      });
    }
    const isNote = parent_conv_kind === 'csg';
    this.appendConversations([
      Conversation.deserialize({
        id,
        jid: parseJid(jid.bare),
        type: isNote ? 'note' : 'thread',
        creatorJid: configuration.creator,
        parentConversationId: parent_conv_id,
        parentConversationMsgId: parent_conv_msg_id,
        isExploited: true,
      }),
    ]);
    if (!isNote && !this.getConversationById(parent_conv_id)) {
      await this.downloadConversationById(parent_conv_id, false);
    } else if (isNote && !csgConversationsStore.getConversationById(parent_conv_id)) {
      const parentJid = parseJid(`${parent_conv_id}@${parent_conv_host}`);
      await csgConversationsStore.initIncomingConversation({ jid: parentJid });
    }
    return this.getConversationById(id)!;
  }

  async getRoomInfo(jid: Addr): Promise<RoomInfo> {
    const chat = await getChatClient();
    return chat.getRoomInfo(jid);
  }

  // Subtopics and internal notes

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
    subtopic.addMessage({ message: copy, ignoreUnreadCounter: true });
    return subtopic;
  }

  /** Creates a subtopic, or a note, with its first message if there is one. An empty message creates nothing. */
  async createSubConversation(
    parent: ConversationBase,
    parentMessageId: Id | undefined,
    message?: { body: string; references?: readonly MessageReference[]; channel?: ConversationChannel },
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
      message && { ...message, references },
    );
    userStore.throwIfOtherUser(session);
    const { conv_id: id, conv_jid: jid, message_id: messageId } = created;
    const type = parent.isCSG ? 'note' : 'thread';
    return runInAction(() => {
      this.appendConversations([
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
      const subConversation = this.getConversationById(id)!;
      if (message && messageId) {
        const first = Message.deserialize({
          convId: id,
          convJid: jid.bare,
          convType: type,
          csgId: (parent as Partial<CsgConversation>).csgId,
          messageId,
          timestampRaw: Date.now(),
          from: userStore.jid,
          body: message.body,
          references,
          channel: message.channel,
          acknowledgedStatus: AckStatus.SENT,
        });
        this.sender.applyEarlyAcknowledgement(first);
        subConversation.addMessage({ message: first });
      }
      return { messageId, subConversation };
    });
  }

  private async askForSubConversation(
    parent: ConversationBase,
    parent_msg: Id | undefined,
    content?: { body: string; references: Reference[] },
  ): Promise<CreatedThread> {
    const chat = await getChatClient();
    const request = {
      parent_conv: parent.id,
      message: content && {
        body: content.body,
        references: content.references,
        acknowledgedStatus: AckStatus.SENT,
      },
    };
    return parent.isCSG
      ? chat.CSG.createInternalNote({ ...request, parent_msg, to: this.stores.accountStore.teamJid ?? '' })
      : chat.createThread({
          ...request,
          parent_msg: parent_msg ?? '',
          to: parent.jid?.bare ?? '',
          private: true,
        });
  }

  // Muting

  /** Together with all that is shown as one with it. For a subtopic, not to be muted is to be followed. */
  async toggleMuteConversation(conversation: Conversation): Promise<void> {
    const { muted, isSubConversation } = conversation;
    const joined = conversation.conversationsInMergeView;
    const { Conversations } = await getCoreClient();
    await Promise.all(
      joined.map(({ id }) =>
        Conversations.setNotificationSettings(id, { push_notifications: muted }, isSubConversation),
      ),
    );
    runInAction(() => {
      for (const one of joined) {
        one.setMuted(!muted);
      }
    });
  }

  override async initializeMuteSettingsOfSubTopics(): Promise<void> {
    const unread = this.subTopics.filter(({ unreadMessagesCount }) => unreadMessagesCount > 0);
    await this.loadMuteSettings(unread);
    if (this.activeConversation) {
      await this.initializeSubTopicsMuteSettingsForGroupConversation(this.activeConversation);
    }
  }

  async initializeSubTopicsMuteSettingsForGroupConversation(group: Conversation): Promise<void> {
    if (group.isGroup) {
      await this.loadMuteSettings(group.renderedSubConversations);
    }
  }

  private async loadMuteSettings(subTopics: readonly Conversation[]): Promise<void> {
    const unknown = subTopics.filter(({ muteSettingsInitiated }) => !muteSettingsInitiated);
    await this.updateMuteSettingsForSubTopics(unknown.map(({ id }) => id));
  }

  /** Never fails: without an answer the subtopics stay as they are. */
  async updateMuteSettingsForSubTopics(ids: readonly Id[]): Promise<Record<Id, NotificationSettings>> {
    if (!ids.length) {
      return {};
    }
    try {
      const { Conversations } = await getCoreClient();
      const settings = await Conversations.getSubTopicsNotificationsSettings([...ids]);
      runInAction(() => {
        for (const [id, { push_notifications }] of Object.entries(settings)) {
          this.getConversationById(id)?.setMuted(!push_notifications);
        }
      });
      return settings;
    } catch (error) {
      handleApiError({ error, errorHandled: true });
      return {};
    }
  }

  // Archiving

  /** The service then tells all the user's devices, this one too, to put it away. */
  async archiveConversation(conversation: Conversation): Promise<void> {
    const chat = await getChatClient();
    const { mergeViewId, isTempMergeView, conversationsInMergeView } = conversation;
    if (mergeViewId && !isTempMergeView) {
      await chat.closeMergeView(mergeViewId);
    } else {
      await Promise.all(conversationsInMergeView.map(({ id }) => chat.closeConversation(id)));
    }
  }

  @action
  archiveConversationLocally(conversation: Conversation): void {
    const joined = conversation.conversationsInMergeView;
    if (joined.some((one) => this.renderedConversations.includes(one))) {
      this.conversationsAmount -= 1;
    }
    for (const { id, subConversations } of joined) {
      this.removeConversations([id, ...subConversations.map((sub) => sub.id)]);
    }
  }

  // Groups

  async refreshGroupConversationPeople(jid: Addr): Promise<void> {
    const group = this.getConversationByJid(jid);
    if (group) {
      const { occupants } = await this.getRoomInfo(jid);
      const { conversationPeopleStore } = this.stores;
      await conversationPeopleStore.getConversationPeopleDetailsByJid(jidsOf(occupants)).catch(() => {});
      group.setPeople(occupants);
    }
  }

  markGroupNameInputAsClosed(id: Id): void {
    if (!this.isGroupInputClosed(id)) {
      this.closedGroupNameInputs = [...this.closedGroupNameInputs, id];
    }
  }

  isGroupInputClosed(id: Id): boolean {
    return this.closedGroupNameInputs.includes(id);
  }
}

function jidsOf(occupants: readonly Occupant[]): Addr[] {
  return [...new Set(occupants.map(({ jid }) => jid))];
}
