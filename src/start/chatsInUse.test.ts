/*
 * Lets a user, the same user's second device and a colleague act at random on the chats, and
 * compares the result with what a freshly installed app loads from the service. Whatever the
 * running app missed, or applied in a wrong order, shows up as a difference between the two looks.
 * Time is held and moved on by hand, so a minute of waiting costs none. The helpers read the
 * shared variables when called, so the app has to be started first.
 */
import type { Addr, CoreClient, Id, OutgoingMessage } from 'core-client';
import { makeLocalId } from '../app/localId';
import { getLastMessageLine } from '../conversations/list/lastMessageLine';
import { sendText } from '../messaging/sending/sendText';
import {
  clearStorage,
  cutLinks,
  finish,
  getService,
  holdTime,
  pass,
  signIn,
  signInElsewhere,
  startApp,
  stopApp,
} from '../testing/app';
import { randomFrom } from '../testing/chance';
import type { StoreRegistry } from './storeRegistry';

const ME = 'agent@chat.kalvora.example';
const COLLEAGUE = 'admin@chat.kalvora.example';
const GROUPS = ['launch', 'care-team', 'lunch'];

let stores: StoreRegistry;
/** The same user on another device. */
let twin: CoreClient;
let colleague: CoreClient;
let random: ReturnType<typeof randomFrom>;

/**
 * Yields undefined for an empty list, despite the type.
 */
const pick = <Item>(items: readonly Item[]): Item => items[random(items.length)]!;
const chats = () => stores.conversationsStore;
/**
 * Only the first eight rows, so that steps often meet in the same chat. Without rows, a step that
 * reads the id fails, which the test ignores.
 */
const row = () => pick(chats().renderedConversations.slice(0, 8));
const roomOf = (id: Id) => `${id}@rooms.kalvora.example`;

async function write(client: CoreClient, conv_id: Id, to: Addr, more: Partial<OutgoingMessage> = {}) {
  const id = makeLocalId();
  // A chat's room has the chat's own id: 'launch' sent to roomOf('launch') is a groupchat, while
  // 'admin-agent' sent to ME is a chat.
  const type = to === roomOf(conv_id) ? 'groupchat' : 'chat';
  const chat = await client.XMPP.getClient();
  // The id is also the text, so each message can be told from the others. What is in more comes
  // last and wins, as the references of a mention do.
  chat.sendMessage({ id, conv_id, to, type, body: id, references: [], acknowledgedStatus: 'SENT', ...more });
}

/** Events among colleagues. The service refuses some of them. */
const steps: (() => unknown)[] = [
  // Others
  () => write(colleague, 'admin-agent', ME),
  (group = pick(GROUPS)) => write(colleague, group, roomOf(group)),
  () => {
    const mention = { type: 'mention' as const, begin: 0, end: 4, uri: ME, anchor: '', text: '' };
    return write(colleague, 'launch-topic-1', roomOf('launch-topic-1'), { references: [mention] });
  },
  async () => {
    const chat = await colleague.XMPP.getClient();
    await chat.changeRoomName({ id: roomOf(pick(GROUPS)), name: makeLocalId() });
  },
  async () => {
    const chat = await colleague.XMPP.getClient();
    const affiliation = pick(['none', 'member'] as const);
    await chat.changeOccupants([{ jid: ME, affiliation }], { to: roomOf(pick(GROUPS)), from: COLLEAGUE });
  },
  () => {
    const from = pick(['+46701740638', '+46701740691']);
    return getService().control.smsArrives({ from, to: 'agent', text: makeLocalId() });
  },
  // The user
  () => chats().getMessagesForConversation({ conversation: row() }),
  () => chats().markAsRead(row().id),
  () => chats().archiveConversation(row()),
  () => chats().toggleMuteConversation(row()),
  (one = row()) => one.addLabel(one, 'label-delivery'),
  () => sendText(chats().getConversationByJid(COLLEAGUE)!, { text: makeLocalId(), references: [] }),
  // The same user elsewhere
  () => write(twin, 'admin-agent', COLLEAGUE),
  async () => (await twin.XMPP.getClient()).closeConversation(row().id),
  () => twin.Conversations.setNotificationSettings(row().id, { push_notifications: false }, false),
  cutLinks,
];

async function look() {
  // Both looks begin with a new connection and a minute to catch up, so neither is taken halfway
  // through an update.
  cutLinks();
  await pass(60_000);
  // The whole list is compared, not just the pages that happen to be loaded.
  while (!chats().pages.isComplete) {
    await finish(chats().pages.loadNext());
  }
  // The order of the rows counts. People, joined chats and replies are sorted, since their order
  // may differ without meaning anything.
  return chats().renderedConversations.map((one) => ({
    id: one.id,
    name: one.name,
    line: getLastMessageLine(one),
    isUnread: one.isUnread,
    isMuted: one.isMuted,
    labels: one.selectedLabelIds,
    people: one.people.map(({ jid }) => jid).sort(),
    joined: one.conversationsInMergeView.map(({ id }) => id).sort(),
    replies: one.renderedSubConversations.map((sub) => [sub.id, sub.subConversationRepliesNumber]).sort(),
  }));
}

test.each([1, 2, 3])('after random steps (%i) the chats look as in a new installation', async (first) => {
  jest.spyOn(console, 'error').mockReturnValue();
  random = randomFrom(first);
  holdTime();
  const begin = async () => {
    stores = await finish(startApp());
    await finish(signIn('agent@example.com'));
    await pass(5000);
  };
  await begin();
  twin = await finish(signInElsewhere('agent@example.com'));
  colleague = await finish(signInElsewhere('admin@example.com'));
  for (let count = 0; count < 80; count++) {
    // Not awaited, so steps overlap. The async wrapper turns an immediate throw into a rejection
    // too, which the catch then drops.
    (async () => pick(steps)())().catch(() => {});
    // Two of the five choices are 0, which often sets steps right upon each other.
    await pass(pick([0, 0, 20, 150, 3000]));
  }
  const inUse = await look();
  // Stopped before the storage is emptied, as a running app could write to it again.
  await finish(stopApp());
  clearStorage();
  await begin();
  // This look reads the new stores, which begin has put in place of the former ones.
  expect(inUse).toEqual(await look());
});
