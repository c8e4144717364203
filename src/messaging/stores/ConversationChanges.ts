import type {
  Addr,
  Address,
  AffiliationsChange,
  ChatClient,
  ConfigurationChange,
  ConversationClosed,
  ConversationItem,
  Id,
  Occupant,
} from 'core-client';
import { runInAction } from 'mobx';
import { getUserJidFromFullJid, isPhoneNumberJid } from '../../app/addresses/jidUtils';
import { CSG_ID_PREFIX } from '../../app/appConstants';
import { isRecord } from '../../app/state/model';
import { StorePart } from '../../app/stores/StorePart';
import type { ConversationsStore } from '../ConversationsStore';
import type { Conversation } from '../conversations/Conversation';
import { ConversationOccupant } from '../conversations/ConversationOccupant';
import { takeIn } from '../told';
import { readOccupants } from './conversationItems';

interface Newcomer extends Occupant {
  group: Conversation;
}

/** Follows what happens to the user's regular conversations themselves, not what is written in them. */
export class ConversationChanges extends StorePart<
  ConversationsStore,
  | 'appendConversations'
  | 'archiveConversationLocally'
  | 'changeWatch'
  | 'downloads'
  | 'getConversationById'
  | 'getConversationsWithMergeViewId'
  | 'getTemporarilyJoined'
  | 'isStale'
  | 'pages'
  | 'receiver'
  | 'threads'
> {
  /** New members whose names are being loaded. */
  private readonly newcomers = new Set<Newcomer>();

  follow(chat: ChatClient): void {
    const { changeWatch } = this.store;
    changeWatch.follow(chat, 'kv:groupchat:affiliations', (change) => this.handleAffiliationChange(change));
    changeWatch.follow(chat, 'kv:groupchat:configuration', (change) => this.handleGroupConfiguration(change));
    changeWatch.follow(chat, 'kv:merge-view-modified', (items) => this.onMergeViewModified(items));
    changeWatch.follow(chat, 'kv:merge-view-destroyed', (id) => this.onMergeViewDestroyed(id));
    changeWatch.follow(chat, 'kv:closed', (closed) => this.onClosed(closed));
  }

  async handleAffiliationChange({ from, affiliations }: AffiliationsChange): Promise<void> {
    const { conversationPeopleStore, userStore } = this.stores;
    const users = readOccupants(affiliations?.users);
    if (from.local.startsWith(CSG_ID_PREFIX)) {
      return;
    }
    const group = this.store.getConversationById(from.local);
    if (users.some(({ jid, affiliation }) => jid === userStore.jid && affiliation === 'none')) {
      const left = group ?? (await this.store.receiver.findArriving(from.local));
      // Race: while the group was on its way, the user may have been put in again.
      if (left === group || !left?.isUserParticipant) {
        this.leave(left);
      }
      return;
    }
    const isUserAdded = users.some(({ jid }) => jid === userStore.jid);
    if (!group) {
      if (isUserAdded) {
        await this.bringRoom(from);
      }
      return;
    }
    if (isUserAdded && !group.isUserParticipant) {
      // Something unsent has kept it here, and nobody has told the user what was said and changed there since.
      this.store.downloads.renew(group.id, true);
    }
    runInAction(() => {
      for (const { jid, affiliation } of users) {
        const member = group.getPersonByJid(jid);
        if (member && affiliation === 'none') {
          group.removePersonLocally(member);
        } else if (member) {
          member.affiliation = affiliation;
        }
      }
    });
    const newcomers = this.expectNewcomers(group, users);
    const jids = newcomers.map(({ jid }) => jid);
    await conversationPeopleStore.getConversationPeopleDetailsByJid(jids).catch(() => {});
    runInAction(() => {
      for (const newcomer of newcomers) {
        // Race: another event may have removed them meanwhile, or brought the same one.
        if (this.newcomers.delete(newcomer) && !group.getPersonByJid(newcomer.jid)) {
          group.addPersonLocally(new ConversationOccupant(newcomer.jid, newcomer.affiliation));
        }
      }
    });
  }

  /** What a change says of somebody takes the place of what an earlier one said. */
  private expectNewcomers(group: Conversation, users: readonly Occupant[]): Newcomer[] {
    for (const newcomer of this.newcomers) {
      if (newcomer.group === group && users.some(({ jid }) => jid === newcomer.jid)) {
        this.newcomers.delete(newcomer);
      }
    }
    const newcomers = users
      .filter(({ jid, affiliation }) => affiliation !== 'none' && !group.getPersonByJid(jid))
      .map((user) => ({ ...user, group }));
    for (const newcomer of newcomers) {
      this.newcomers.add(newcomer);
    }
    return newcomers;
  }

  /** The user was added to it, or has begun it on another device. */
  private async bringRoom(jid: Address): Promise<void> {
    try {
      await this.store.receiver.bringConversation({ id: jid.local, jid, isGroup: true });
    } catch {
      // Its first message, or the next download of the list, brings it.
    }
  }

  /** The user is no longer a member. */
  private leave(group: Conversation | undefined): void {
    const { userStore } = this.stores;
    if (group) {
      const member = group.getPersonByJid(userStore.jid);
      if (member) {
        group.removePersonLocally(member);
      }
      this.store.archiveConversationLocally(group);
    }
  }

  handleGroupConfiguration({ from, configuration }: ConfigurationChange): void {
    if (isRecord(configuration)) {
      this.store.getConversationById(from.local)?.setConfiguration(configuration);
    }
  }

  private async onMergeViewModified(items: ConversationItem[]): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    this.checkNumbers(items.map((item) => item?.with));
    const { changeWatch, downloads, pages } = this.store;
    const toldAt = changeWatch.now;
    const conversations = await downloads.loadConversationItems(items, toldAt).catch(() => []);
    if (session !== userStore.uniqueLocalId) {
      return;
    }
    if (pages.reloadedAt >= toldAt) {
      // Race: the connection was lost meanwhile, and nobody has told what has become of them since.
      for (const { id } of conversations) {
        changeWatch.mark(id);
      }
    }
    takeIn(() => {
      for (const conversation of conversations) {
        const { closed, id, jid, mergeViewId } = conversation;
        if (this.store.isStale(conversation)) {
          // Race: it may have been parted again, and the number have another owner.
          this.checkNumbers([jid?.bare]);
          continue;
        }
        const held = this.store.getConversationById(id);
        if (held && mergeViewId) {
          held.mergeViewId = mergeViewId;
          held.isTempMergeView = false;
        }
        if (held?.closed && !closed) {
          held.enterList();
        }
        if (held && held.jid?.bare !== jid?.bare) {
          // Who was invited has come with an account, which is the author of all that they have written.
          held.reset();
          held.replaceData(conversation);
        }
      }
      this.store.appendConversations(conversations);
    });
    // An archived group comes back with its subtopics.
    this.store.threads.initializeMuteSettingsOfSubTopics();
  }

  private onMergeViewDestroyed(mergeViewId: Id): void {
    const joined = this.store.getConversationsWithMergeViewId(mergeViewId);
    // Race: what the service has parted may have been joined only here, under another id.
    const parted = joined.length ? joined : this.store.getTemporarilyJoined();
    this.checkNumbers(parted.map(({ jid }) => jid?.bare));
    runInAction(() => {
      for (const conversation of joined) {
        conversation.leaveMergeView();
      }
    });
  }

  /** What the service joins or parts has another owner than before. */
  private checkNumbers(jids: readonly (Addr | undefined)[]): void {
    for (const jid of jids) {
      if (jid && isPhoneNumberJid(jid)) {
        this.stores.conversationPeopleStore.lookAgain(jid);
      }
    }
  }

  private async onClosed({ conv_id, from_user_full_jid = '' }: ConversationClosed): Promise<void> {
    if (getUserJidFromFullJid(from_user_full_jid) === this.stores.userStore.jid) {
      this.putAway(this.store.getConversationById(conv_id));
      // Race: an older message may just be bringing it back, and a newer one has opened it again.
      if (await this.store.receiver.findArriving(conv_id)) {
        await this.store.downloads.renew(conv_id);
      }
    }
  }

  /** It was archived. */
  putAway(conversation: Conversation | undefined): void {
    if (!conversation) {
      return;
    }
    const joined = conversation.conversationsInMergeView;
    // What could not be sent waits there until the user comes back to it.
    const isAllSent = [...joined, ...conversation.subConversations].every((one) => !one.lastWrittenId);
    if (isAllSent && joined.every((one) => one === conversation || one.closed || one.isNew)) {
      this.store.archiveConversationLocally(conversation);
    } else {
      // Each is told of on its own: it may have been joined with the others only since it was archived.
      conversation.leaveList();
    }
  }

  resetState(): void {
    this.newcomers.clear();
  }
}
