import type { Addr, Id, OutgoingMessage } from 'core-client';
import { action } from 'mobx';
import { emptyMap, fill, type Model, saved, savedList, savedMap, toRecord } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import { files } from '../../platform/storage/files';
import type { AnyConversation } from '../conversations/AnyConversation';
import { Conversation } from '../conversations/Conversation';
import { CsgConversation } from '../conversations/CsgConversation';
import { MessageInputData } from '../drafts/MessageInputData';
import { storeOf } from '../storeOf';

/** For so long, what could not be sent goes out by itself. */
const SENDING_LIMIT_MS = 3_600_000;

/**
 * What the user has written and nobody has got yet. When a session ends without the user's doing, it waits here for the
 * same user to sign in again; whoever else signs in removes it unseen.
 */
export class UnsentStore extends PersistedStore {
  /** Whose it is. An id can be a member's and a guest's at once. */
  @saved private accessor userJid: Addr | undefined;
  /** With the unsent messages alone. */
  @savedList(() => Conversation) private accessor conversations: readonly Conversation[] = [];
  @savedList(() => CsgConversation) private accessor csgConversations: readonly CsgConversation[] = [];
  /** By the conversation's bare chat address. */
  @savedMap(() => MessageInputData) private accessor drafts = emptyMap<MessageInputData>();

  /** A sign-out would lose something, if only half a text. */
  get isAnythingWaiting(): boolean {
    const { conversationsStore, csgConversationsStore, messageInputDataStore } = this.stores;
    return (
      findUnsent(conversationsStore).length > 0 ||
      findUnsent(csgConversationsStore).length > 0 ||
      [...messageInputDataStore.data.values()].some(({ isLeaving, text }) => isLeaving || /\S/.test(text))
    );
  }

  /** The files on the phone that wait with it. */
  get fileAddresses(): string[] {
    return [...this.conversations, ...this.csgConversations].flatMap(({ messages }) =>
      messages.flatMap(({ localFile }) => localFile?.uri ?? []),
    );
  }

  /**
   * Whether something that the user sent at that time may still go out without them. Later its readers have moved on, or a
   * backup has brought it here from another phone, which has sent it since.
   */
  isInTime(sentAt = 0): boolean {
    return Date.now() - sentAt < SENDING_LIMIT_MS;
  }

  /** The same for what is to reach that conversation: a customer may be a colleague's by now. */
  mayGoOut(conversation: AnyConversation | undefined, sentAt?: number): boolean | Promise<boolean> {
    return (
      this.isInTime(sentAt) &&
      (!conversation?.isCSG || this.stores.csgConversationsStore.isStillMine(conversation))
    );
  }

  /** The same for a message that a new connection is about to send. One that may not go is shown as unsent. */
  mayResend({ conv_id = '', id }: OutgoingMessage, askedAt: number): boolean | Promise<boolean> {
    const { conversationsStore, csgConversationsStore } = this.stores;
    const customer = csgConversationsStore.getConversationById(conv_id);
    const decide = (mayGo: boolean) => {
      if (!mayGo) {
        (customer ?? conversationsStore.getConversationById(conv_id))?.getMessageById(id)?.markAsUnsent();
      }
      return mayGo;
    };
    const mayGo = this.mayGoOut(customer, askedAt);
    return typeof mayGo === 'boolean' ? decide(mayGo) : mayGo.then(decide);
  }

  /** Stays at every sign-out: it waits for its user. */
  resetState(): void {}

  /** Right before the stores forget the user, whose session is over. */
  @action
  keep(): void {
    const { conversationsStore, csgConversationsStore, messageInputDataStore, userStore } = this.stores;
    this.userJid = userStore.jid;
    this.conversations = findUnsent(conversationsStore).map(copyUnsent);
    this.csgConversations = findUnsent(csgConversationsStore).map(copyUnsent);
    this.drafts.clear();
    for (const [address, draft] of messageInputDataStore.data) {
      if (draft.text || draft.isLeaving) {
        const copy = copyOf(draft);
        copy.recoverState();
        this.drafts.set(address, copy);
      }
    }
  }

  /** Somebody has signed in. */
  @action
  giveBack(): void {
    const { messageInputDataStore, userStore } = this.stores;
    if (this.userJid === userStore.jid) {
      for (const [address, draft] of this.drafts) {
        messageInputDataStore.data.set(address, draft);
      }
      for (const conversation of [...this.conversations, ...this.csgConversations]) {
        putBack(conversation);
      }
    } else {
      for (const address of this.fileAddresses) {
        files.remove(address).catch(console.error);
      }
    }
    this.userJid = undefined;
    this.conversations = [];
    this.csgConversations = [];
    this.drafts.clear();
  }
}

function findUnsent<Kind extends AnyConversation>({
  conversations,
}: {
  conversations: ReadonlyMap<Id, Kind>;
}): Kind[] {
  return Array.from(conversations.values()).filter(({ lastWrittenId }) => lastWrittenId);
}

function copyOf<M extends Model>(model: M): M {
  const copy = new (model.constructor as new () => M)();
  fill(copy, toRecord(model));
  return copy;
}

/** The conversation with nothing that others have written. */
function copyUnsent<Kind extends AnyConversation>(conversation: Kind): Kind {
  const copy = copyOf(conversation);
  copy.reset();
  for (const name of ['firstMessage', 'lastMessage', 'lastRegularMessage'] as const) {
    copy[name] = copy[name]?.isPending ? copy[name] : undefined;
  }
  return copy;
}

/** The conversation may have been loaded already. What was just being sent goes out now, as after a restart. */
function putBack(conversation: AnyConversation): void {
  const store = storeOf(conversation);
  const present = store.getPresent(conversation);
  if (present === conversation) {
    store.appendConversations([conversation]);
  } else {
    conversation.setId(present.id);
    for (const message of conversation.messages) {
      present.addMessage({ message });
    }
  }
  present.sendCutOffMessages().catch(() => {});
}
