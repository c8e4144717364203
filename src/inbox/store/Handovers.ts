import type { Addr, CsgChatClient, Id } from 'core-client';
import type { MessageDescriptor } from 'react-intl';
import { parseJid } from '../../app/addresses/persistedJid';
import { LOAD_STATES } from '../../app/appConstants';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { createConflict, isConflict } from '../../app/errors/conflict';
import { doOnce } from '../../app/errors/doOnce';
import { ensureGone } from '../../app/errors/ensureGone';
import { isNotFound } from '../../app/errors/isNotFound';
import { isLoading } from '../../app/loadStates';
import { getChatClient } from '../../app/session/coreClient';
import { StorePart } from '../../app/stores/StorePart';
import type { CsgConversation, SeenCase } from '../../messaging/conversations/CsgConversation';
import { hasNews } from '../../messaging/conversations/SeenEnd';
import { changedConversationMessages } from '../../messaging/conversations/texts';
import type { Person } from '../../people/team/Person';
import type { CsgConversationsStore } from '../CsgConversationsStore';
import { jidOf, seenIn } from './csgRecords';

interface Action {
  seen: SeenCase;
  isDone: (now: SeenCase) => boolean;
  /** Why it must not be done any more. */
  getObstacle?: (now: SeenCase, seen: SeenCase, userJid: Addr) => MessageDescriptor | undefined;
  /** What is shown before the service has it. */
  onAllowed?: () => void;
  request: (service: CsgChatClient, groupId: Id) => Promise<void>;
}

/**
 * What the user does about who has a conversation. The service tells everybody of it, this app too, and only then
 * `Assignments` changes what is here.
 */
export class Handovers extends StorePart<
  CsgConversationsStore,
  | 'assignments'
  | 'getConversationById'
  | 'initIncomingConversation'
  | 'listDownload'
  | 'loader'
  | 'markLoadedEnd'
  | 'reader'
  | 'suggestions'
  | 'waitUntil'
> {
  /** The last take-over that has not come to its end. Duplicates: a retry must not write to the customer again. */
  private takeOver: { id: Id; text: string } | undefined;

  /** What the app knows of it is what the service has. Nobody tells what becomes of what isn't held. */
  isUpToDate({ id }: CsgConversation): boolean {
    return this.store.listDownload.isCurrent && !!this.store.getConversationById(id);
  }

  /** Whether the customer is still the user's to answer, at the service and now: others may have taken or closed it. */
  async isStillMine(conversation: CsgConversation): Promise<boolean> {
    const { seen, type } = conversation;
    try {
      const { assigned, isClosed } = seenIn(await this.store.reader.readNow(conversation));
      const isMine = assigned === this.stores.userStore.jid;
      // All agents may write to such a customer, whoever has them.
      const isAsSeen = type === 'one-to-many' && !!assigned && assigned === seen.assigned;
      return (isMine || isAsSeen) && (!isClosed || seen.isClosed);
    } catch (error) {
      if (isNotFound(error)) {
        return false;
      }
      throw error;
    }
  }

  /**
   * The way in which all that an agent does about a conversation reaches the service. Race: others may have changed it
   * since the user has `seen` it. Then nothing is done, and the failure tells why.
   */
  private async act(
    conversation: CsgConversation,
    { seen, isDone, getObstacle = getObstacleToTaking, onAllowed, request }: Action,
  ): Promise<void> {
    const { jid = '' } = this.stores.userStore;
    const isToDo = (now: SeenCase) => {
      const obstacle = isDone(now) ? undefined : getObstacle(now, seen, jid);
      if (obstacle) {
        throw createConflict(obstacle);
      }
      return !isDone(now);
    };
    const isKnown = this.isUpToDate(conversation);
    if (isKnown && !isToDo(conversation.seen)) {
      return;
    }
    onAllowed?.();
    await doOnce(
      async () => {
        const { CSG } = await getChatClient();
        await request(CSG, conversation.csgId ?? '');
      },
      { isKnown, isToDo: async () => isToDo(seenIn(await this.store.reader.readNow(conversation))) },
    );
  }

  async assignConversation(conversation: CsgConversation, seen = conversation.seen): Promise<void> {
    const { jid } = this.stores.userStore;
    this.store.suggestions.end(conversation);
    if (!conversation.receivesRealTimeMessages) {
      // Race: the user's answer may be there before what the customer has written meanwhile.
      this.store.markLoadedEnd(conversation);
    }
    await this.act(conversation, {
      seen,
      isDone: ({ assigned, isClosed }) => assigned === jid && !isClosed,
      request: (service, groupId) => service.assignConversation(groupId, conversation.id),
    });
    this.loadJoined(conversation).catch(() => {});
  }

  /** From now on the user's other conversations with that customer are read together with this one. */
  private async loadJoined(conversation: CsgConversation): Promise<void> {
    // Until its first page is here the user has seen nothing of it.
    await this.store.waitUntil(() => !isLoading(conversation.loadingStatus));
    if (conversation.loadingStatus === LOAD_STATES.LOADED) {
      conversation.isExploited = false;
      await this.store.loader.expandConversation({ conversation });
    }
  }

  suggestConversation(
    conversation: CsgConversation,
    { jid }: Person,
    seen = conversation.seen,
  ): Promise<void> {
    const user_jid = jid ?? '';
    return this.act(conversation, {
      seen,
      isDone: (now) => holderOf(now) === user_jid,
      request: (service, csg_id) =>
        service.suggestConversation({ user_jid, csg_id, conv_id: conversation.id }),
    });
  }

  /** Declines an offer to the user. One that has gone to somebody else since is none of theirs. */
  unsuggestConversation(conversation: CsgConversation): Promise<void> {
    const { jid } = this.stores.userStore;
    return this.act(conversation, {
      seen: conversation.seen,
      isDone: ({ suggested }) => suggested !== jid,
      request: (service, csg_id) => service.suggestConversation({ csg_id, conv_id: conversation.id }),
    });
  }

  /** Writes to a colleague's customer, in a new conversation of the user's own. */
  async takeOverConversation(conversation: CsgConversation, text: string): Promise<CsgConversation> {
    const { id } = conversation;
    const isRetry = this.takeOver?.id === id && this.takeOver.text === text;
    this.takeOver = { id, text };
    const jid = await this.begin(conversation, text, isRetry);
    const begun = await this.store.initIncomingConversation({ jid: parseJid(jid), isCreated: true });
    if (!begun) {
      throw new Error(`The conversation ${jid} that was taken over isn't there`);
    }
    this.takeOver = undefined;
    this.store.loader.getMessagesForConversation({ conversation: begun });
    return begun;
  }

  private async begin(conversation: CsgConversation, text: string, isRetry: boolean): Promise<Addr> {
    let begun: Addr | undefined;
    await doOnce(
      async () => {
        begun = await this.askToTakeOver(conversation, text);
      },
      {
        isKnown: !isRetry,
        isToDo: async () => {
          begun = await this.findBegun(conversation, text);
          return !begun;
        },
      },
    );
    return begun!;
  }

  /** The user's own conversation with that customer that begins with the text. */
  private async findBegun({ participant }: CsgConversation, text: string): Promise<Addr | undefined> {
    const { accountStore, userStore } = this.stores;
    const { CSG } = await getChatClient();
    const { items } = await CSG.conversationsInTeam({
      team_jid: accountStore.teamJid ?? '',
      filters: { assigned: userStore.jid, participant: participant?.jid ?? '', include_closed: false },
    });
    const found = items.findLast(({ first_message }) => first_message?.message.body === text);
    return found && jidOf(found).bare;
  }

  private async askToTakeOver({ csgId, id }: CsgConversation, message_text: string): Promise<Addr> {
    const { myCsgs, myCsgWithEntireTeam } = this.stores.csgStore;
    const group = myCsgs.find((csg) => csg.csgId === csgId) ?? myCsgWithEntireTeam;
    if (!group) {
      throw new Error('The customer-service groups are not loaded');
    }
    const { CSG } = await getChatClient();
    const answer = await CSG.takeOverConversation({ csg_id: group.csgId, conv_id: id, message_text });
    return answer.conv_jid.bare;
  }

  /**
   * Optimistic update: it leaves the inbox at once, and comes back when the service can't close it. With the texts the
   * user hears how it went, and it never fails.
   */
  async archiveConversation({
    conversation,
    seen = conversation.seen,
    needNotify = false,
    successText = '',
    failedText = '',
  }: {
    conversation: CsgConversation;
    seen?: SeenCase;
    needNotify?: boolean;
    successText?: string;
    failedText?: string;
  }): Promise<void> {
    const { notificationsStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const closing = this.act(conversation, {
      seen,
      isDone: ({ isClosed }) => isClosed,
      getObstacle: getObstacleToClosing,
      // If the app ended now, it would lose what is still on its way.
      onAllowed: () =>
        this.store.assignments.archiveConversationLocally(conversation, !!conversation.lastWrittenId),
      request: (service, groupId) => service.closeConversation(groupId, conversation.id),
    });
    try {
      await ensureGone(closing);
      // Race: a file that is still being sent there must not open it again. The event finds it gone.
      conversation.closedAt = Date.now();
      await this.reopenForNews(conversation, seen);
    } catch (error) {
      userStore.throwIfOtherUser(session);
      if (isConflict(error)) {
        this.store.initIncomingConversation({ jid: conversation.jid!, isMoved: true }).catch(() => {});
      } else {
        this.store.assignments.putBack(conversation);
      }
      if (!needNotify) {
        throw error;
      }
      notificationsStore.addTextNotification((isConflict(error) && error.detail) || failedText);
      return;
    }
    if (needNotify) {
      notificationsStore.addTextNotification(successText);
    }
  }

  /**
   * Race: what the customer has written while the conversation was being closed would wait where nobody looks. Then the
   * user keeps it, and the failure tells why.
   */
  private async reopenForNews(conversation: CsgConversation, seen: SeenCase): Promise<void> {
    let isReopened = false;
    await untilAnswered(async () => {
      const now = seenIn(await this.store.reader.readNow(conversation));
      if (now.isClosed && hasNews(now.ends, seen.ends)) {
        isReopened = true;
        const { CSG } = await getChatClient();
        await CSG.assignConversation(conversation.csgId ?? '', conversation.id);
      }
    });
    if (isReopened) {
      throw createConflict(changedConversationMessages.hasNews);
    }
  }

  resetState(): void {
    this.takeOver = undefined;
  }
}

const holderOf = ({ assigned, suggested }: SeenCase) => assigned || suggested || undefined;

/** Somebody else than the user has seen there has got it, or has closed it. */
function getObstacleToTaking(now: SeenCase, seen: SeenCase, userJid: Addr): MessageDescriptor | undefined {
  if (now.isClosed && !seen.isClosed) {
    return changedConversationMessages.closed;
  }
  // An agent who had it when it was closed may have taken it up again.
  const formerHolder = now.isClosed === seen.isClosed ? holderOf(seen) : undefined;
  return [undefined, userJid, formerHolder].includes(holderOf(now))
    ? undefined
    : changedConversationMessages.changedHands;
}

function getObstacleToClosing(now: SeenCase, seen: SeenCase): MessageDescriptor | undefined {
  if (holderOf(now) !== holderOf(seen)) {
    return changedConversationMessages.changedHands;
  }
  return hasNews(now.ends, seen.ends) ? changedConversationMessages.hasNews : undefined;
}
