import type { Addr, Address, ConversationItem, Id, NotificationSettings } from 'core-client';
import { runInAction } from 'mobx';
import { parseJid } from '../../app/addresses/persistedJid';
import { isRefusal } from '../../app/errors/apiErrors';
import { askTwice } from '../../app/errors/askTwice';
import { readRecords } from '../../app/records/readRecords';
import { getChatClient } from '../../app/session/coreClient';
import { StorePart } from '../../app/stores/StorePart';
import type { ConversationsStore } from '../ConversationsStore';
import { Conversation } from '../conversations/Conversation';
import { ConversationChannel } from '../conversations/conversationChannel';
import {
  conversationOf,
  isMutedBy,
  jidsOf,
  membersOf,
  readNotificationSettings,
  readRoom,
  subTopicsOf,
} from './conversationItems';
import { groupBy } from './groupBy';
import { liveEvents } from './liveEvents';
import type { IncomingConversation } from './MessageReceiver';

const NO_SETTINGS: Record<Id, NotificationSettings> = {};

/** Brings single regular conversations here, which somebody asks for or writes in. */
export class ConversationDownloads extends StorePart<
  ConversationsStore,
  | 'appendConversations'
  | 'archiveConversationLocally'
  | 'changes'
  | 'changeWatch'
  | 'getConversationById'
  | 'getConversationNotificationSettings'
  | 'getConversationsWithMergeViewId'
  | 'isOnScreen'
  | 'isStale'
  | 'threads'
> {
  /**
   * Makes conversations of the service's records, without adding them here. A record that can't be read is left out.
   * Fails when none can be. `askedAt`: the `changeWatch`'s time before they were asked for.
   */
  async loadConversationItems(items: readonly ConversationItem[], askedAt: number): Promise<Conversation[]> {
    if (!items.length) {
      return [];
    }
    const { conversationPeopleStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const known = items.filter((item) => item?.id && item.jid);
    const [settings, entries] = await Promise.all([
      userStore.userIsGuest ? NO_SETTINGS : readNotificationSettings(known),
      Promise.all(known.map(async (item) => ({ item, room: await readRoom(item) }))),
    ]);
    userStore.throwIfOtherUser(session);
    const members = entries.flatMap(({ item, room }) => membersOf(item, room));
    await conversationPeopleStore.getConversationPeopleDetailsByJid(jidsOf(members));
    userStore.throwIfOtherUser(session);
    return runInAction(() => {
      const conversations = readRecords(entries, ({ item, room }) => {
        const muted = isMutedBy(settings, item.id, this.store.getConversationById(item.id));
        return Object.assign(conversationOf(item, room, { muted }), {
          askedAt,
          toldSubtopics: subTopicsOf(item),
        });
      });
      if (!conversations.length) {
        throw new Error('None of the conversations can be read');
      }
      conversationPeopleStore.loadAuthors([
        ...conversations.flatMap(({ toldSubtopics }) =>
          toldSubtopics.map(({ firstMessage }) => firstMessage),
        ),
        ...conversations.map(({ lastMessage }) => lastMessage),
      ]);
      return conversations;
    });
  }

  /**
   * A conversation with all that is shown as one with it, as they are: stale responses are asked for again. Nothing for
   * one in which the user isn't.
   */
  private async downloadWhole(id: Id): Promise<Conversation[]> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const askedAt = this.store.changeWatch.now;
    const chat = await getChatClient();
    const item = await chat.getConversationById(id);
    userStore.throwIfOtherUser(session);
    const [loaded] = await this.loadConversationItems(item ? [item] : [], askedAt);
    const whole = loaded ? [loaded, ...(await this.downloadJoinedConversations(loaded))] : [];
    userStore.throwIfOtherUser(session);
    // Events that tell of a change may still wait in their batch.
    liveEvents.applyWaiting();
    return whole.some((one) => this.store.isStale(one)) ? this.downloadWhole(id) : whole;
  }

  /**
   * Brings one conversation here. It stays out of the list, unless `markIfAdded` is off and nobody has
   * archived it.
   */
  async downloadConversationById(id: Id, markIfAdded = true): Promise<Conversation | undefined> {
    const conversations = await this.downloadWhole(id);
    if (!conversations.length) {
      return undefined;
    }
    return runInAction(() => {
      for (const conversation of conversations) {
        // Before it is added: the list counts what it gets.
        conversation.manuallyDownloaded ||= markIfAdded;
      }
      this.store.appendConversations(conversations);
      const held = this.store.getConversationById(id);
      if (held) {
        this.store.threads.initializeSubTopicsMuteSettingsForGroupConversation(held);
      }
      return held;
    });
  }

  /**
   * Asks again for a conversation of which only a stale record has come, and brings it up to date, adds it or takes it
   * away. `isListed`: a page of the list has named it. Never fails: the next list brings it, too.
   */
  async renew(id: Id, isListed = false): Promise<void> {
    let conversations: Conversation[] = [];
    try {
      conversations = await askTwice(() => this.downloadWhole(id));
    } catch (error) {
      if (!isRefusal(error)) {
        return;
      }
    }
    const held = this.store.getConversationById(id);
    const isOpen = !!held && this.store.isOnScreen(held);
    const isArchived = conversations.every(({ closed }) => closed);
    if (conversations.length && (isOpen || !isArchived)) {
      // They are one entry of the list: what is archived may have been joined with somebody's chat that stands there.
      const isApart =
        !isListed &&
        conversations.every((one) => this.store.getConversationById(one.id)?.manuallyDownloaded ?? true);
      runInAction(() => {
        for (const conversation of conversations) {
          conversation.manuallyDownloaded ||= isApart;
        }
        this.store.appendConversations(conversations, true);
      });
    } else if (conversations.length) {
      for (const archived of conversations) {
        const present = this.store.getConversationById(archived.id);
        // What is archived stays with what it is shown as one with, and a number may have another owner by now.
        present?.replaceData(archived);
        this.store.changes.putAway(present);
      }
    } else if (held && !held.lastWrittenId && (held.isGroup || !isOpen)) {
      // The user was taken out of the group, whose screen closes.
      this.store.archiveConversationLocally(held);
    }
  }

  /** What the user has with the same person on other channels is shown as one with it. */
  private async downloadJoinedConversations({ id, jid, mergeViewId }: Conversation): Promise<Conversation[]> {
    const all = mergeViewId ? await this.downloadConversationsByMemberJid(jid?.bare ?? '') : [];
    return all.filter((other) => other.mergeViewId === mergeViewId && other.id !== id);
  }

  /**
   * The list leaves out what is archived of a merge view, though all of it is read as one. Never fails: what can't be
   * had stays as it is here.
   */
  async downloadArchivedParts(listed: readonly Conversation[]): Promise<Conversation[]> {
    const listedIds = new Set(listed.map(({ id }) => id));
    const parts = await Promise.all(
      Array.from(
        groupBy(listed, ({ mergeViewId }) => mergeViewId),
        ([mergeViewId, [one]]) =>
          askTwice(() => this.downloadJoinedConversations(one!)).catch(() =>
            this.store.getConversationsWithMergeViewId(mergeViewId),
          ),
      ),
    );
    return parts.flat().filter(({ id }) => !listedIds.has(id));
  }

  async downloadNotExistingConversationsByIds(ids: readonly Id[]): Promise<Conversation[]> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const askedAt = this.store.changeWatch.now;
    const chat = await getChatClient();
    const missing = ids.filter((id) => !this.store.getConversationById(id));
    const items = await Promise.all(missing.map((id) => chat.getConversationById(id)));
    userStore.throwIfOtherUser(session);
    const conversations = await this.loadConversationItems(
      items.filter((item) => item != null),
      askedAt,
    );
    userStore.throwIfOtherUser(session);
    this.store.appendConversations(conversations);
    return conversations;
  }

  /** The conversations that the user has with somebody, also archived ones; they are not added here. */
  async downloadConversationsByMemberJid(jid: Addr): Promise<Conversation[]> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const askedAt = this.store.changeWatch.now;
    const chat = await getChatClient();
    const { items } = await chat.getMergeViews({ jid, include_closed: true });
    userStore.throwIfOtherUser(session);
    return this.loadConversationItems(items, askedAt);
  }

  async downloadChatConversationByMemberJid(jid: Addr): Promise<Conversation | undefined> {
    try {
      const conversations = await this.downloadConversationsByMemberJid(jid);
      return conversations.find(({ channel }) => channel === ConversationChannel.CHAT);
    } catch (error) {
      console.error("The chat with somebody can't be looked up", error);
      return undefined;
    }
  }

  // Conversations that messages have come of

  async initIncomingConversation(incoming: IncomingConversation): Promise<Conversation> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const { id, jid, isGroup } = incoming;
    // Of an older one the message tells neither subtopics, nor labels, nor what is shown as one with it.
    const known =
      id && (await askTwice(() => this.downloadConversationById(id, false)).catch(() => undefined));
    userStore.throwIfOtherUser(session);
    if (known) {
      return known;
    }
    const conversation = isGroup
      ? await this.initIncomingGroupConversation(id ?? jid.local, jid)
      : await this.initIncomingOneToOneConversation(incoming);
    // Before its first message is announced.
    await this.store.getConversationNotificationSettings(conversation);
    userStore.throwIfOtherUser(session);
    this.store.appendConversations([conversation]);
    return this.store.getConversationById(conversation.id)!;
  }

  private async initIncomingOneToOneConversation({ id, jid }: IncomingConversation): Promise<Conversation> {
    const { conversationPeopleStore } = this.stores;
    await conversationPeopleStore.getConversationPeopleDetailsByJid([jid.bare]).catch(() => {});
    const former = id ? [] : await this.downloadConversationsByMemberJid(jid.bare).catch(() => []);
    return Conversation.deserialize({
      // Fallback: the address serves as id until the list brings the real one.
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
    const chat = await getChatClient();
    const { configuration, occupants } = await chat.getRoomInfo(jid.bare);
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
    this.store.appendConversations([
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
    if (!isNote && !this.store.getConversationById(parent_conv_id)) {
      await this.downloadConversationById(parent_conv_id, false);
    } else if (isNote && !csgConversationsStore.getConversationById(parent_conv_id)) {
      const parentJid = parseJid(`${parent_conv_id}@${parent_conv_host}`);
      await csgConversationsStore.initIncomingConversation({ jid: parentJid });
    }
    return this.store.getConversationById(id)!;
  }

  resetState(): void {}
}
