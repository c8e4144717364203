/*
 * Runs the app against a service in the same process and checks how conversations and people are
 * named once a phone number changes hands or somebody is renamed. A test changes the service's
 * database or lets an SMS arrive, then waits with MobX's when until the stores show the outcome,
 * so a wrong outcome mostly appears as a timeout rather than a failed expectation. The app has to
 * be started and signed in before its stores are read. Tests marked as races fix the order in
 * which news, reloads and local actions meet. The last test holds the time, so its waits go
 * through finish and pass.
 */
import { when } from 'mobx';
import { conversationById } from '../../service/src/messaging/conversations';
import { post } from '../../service/src/messaging/posting';
import { refreshReachability } from '../../service/src/people/phones';
import { getCoreClient } from '../app/session/coreClient';
import { setNetwork } from '../platform/device/__mocks__/network';
import type { StoreRegistry } from '../start/storeRegistry';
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
import { LimitedUser } from './members/LimitedUser';

const numbers = ['+46701740691', '+46701740692', '+46701740693'];
const number = numbers[0]!;

/**
 * Moves a number within the service: the former row goes, and a new one is written if there is an
 * owner. With undefined the number belongs to nobody afterwards.
 */
function giveNumberTo(owner: string | undefined, number = numbers[0]!): void {
  const { site } = getService();
  // Has to be read before the deletion, or nobody would know whose reachability to refresh.
  const former = site.db.one<{ user_id: string }>('SELECT user_id FROM phones WHERE number = ?', number);
  getService().act(() => {
    site.db.run('DELETE FROM phones WHERE number = ?', number);
    if (owner) {
      site.db.insert('phones', { id: number, user_id: owner, number, name: '', verified: 'yes' });
    }
    // Both sides are refreshed, the one who loses the number and the one who gets it. Either may
    // be undefined, which the loop skips.
    for (const user of [former?.user_id, owner]) {
      user && refreshReachability(site, user);
    }
  });
}

async function startSignedIn() {
  const stores = await startApp();
  await signIn('agent@example.com');
  // Tests look up conversations right after this, so the first load of the list must be over.
  await when(() => stores.conversationsStore.conversationsRefreshState === 'LOADED');
  return stores;
}

test('an SMS is shown with the present owner of its number, and with nobody else', async () => {
  const { conversationsStore } = await startSignedIn();
  const arrive = () => getService().control.smsArrives({ from: number, to: 'agent', text: 'Who am I?' });
  // Looks at the topmost row only. Without a chat the row must not be joined with any, so a right
  // name with a leftover chat isn't enough.
  const isWith = (name: string, chat?: string) =>
    when(() => {
      const [row] = conversationsStore.renderedConversations;
      return row!.name === name && row!.joinedChat?.id === chat;
    });

  arrive();
  await isWith(number);
  giveNumberTo('zoe');
  await isWith('Zoé Marchand', 'agent-zoe');
  const chat = conversationsStore.getConversationById('agent-zoe')!;
  await conversationsStore.getMessagesForConversation({ conversation: chat });
  // Reads the chat's merged messages anew at each call, since the SMS must be among them while Zoé
  // has the number and gone once she has lost it.
  const isSmsInChat = () => chat.mergedMessages.some(({ body }) => body === 'Who am I?');
  expect(isSmsInChat()).toBe(true);
  giveNumberTo(undefined);
  await isWith(number);
  expect(isSmsInChat()).toBe(false);
  // Here the owner changes right after the links are cut, while the changes before were made with
  // the links standing.
  cutLinks();
  giveNumberTo('viktor');
  await isWith('Viktor Åberg', 'agent-viktor');
  // Without a chat with the new owner there is no event, so the next SMS refreshes the name.
  giveNumberTo('petra');
  arrive();
  await isWith('Petra Hellström');
});

// The number has two claims to a name here, a contact in the address book and a user of the
// service. Losing the user must part the chat even though the contact remains.
test('a number of the address book leaves its former owner’s chat, too', async () => {
  const { conversationsStore } = await startSignedIn();
  const { ContactService } = await getCoreClient();
  const type = { value: 'mobile', label: 'mobile' };
  const contact = {
    mobile_contact_id: '1',
    name: 'Anna, second phone',
    company_name: '',
    homepage: '',
    birth_date: '',
    phone_numbers: [{ phone_number: number, type }],
    email_addresses: [],
    addresses: [],
  };
  // The contact comes from another device and is stored before the SMS arrives, so the number is
  // already in the address book when its conversation appears.
  const contacts_batch = { device_id: 'other', saved: [contact], removed: [] };
  await ContactService.synchronizeContactsBatch(
    { batch_id: '1', batch_size: 1, contacts_size: 1, contacts_batch },
    false,
  );
  giveNumberTo('anna-berg');
  const { conversation: id } = getService().control.smsArrives({ from: number, to: 'agent', text: 'Hi' });
  const getChat = () => conversationsStore.getConversationById(id)?.joinedChat;
  await when(() => getChat()?.id === 'agent-anna-berg');
  giveNumberTo(undefined);
  await when(() => !getChat());
  // A list loaded anew must not join the two again.
  await conversationsStore.getConversations();
  await when(() => !getChat());
});

test('race: an archived SMS leaves the chat with its number’s former owner, though nobody has told of the change', async () => {
  const { conversationsStore } = await startSignedIn();
  const { User } = await getCoreClient();
  // The service alone has joined them: the app itself knows no owner whom it could part from the number.
  jest.spyOn(User, 'findUser').mockResolvedValue([]);
  giveNumberTo('klara');
  const { conversation: id } = getService().control.smsArrives({ from: number, to: 'agent', text: 'Hi' });
  // Compares the joined conversations as a set, whatever their order. A chat that isn't there
  // counts as joined with nothing.
  const isJoinedWith = (...ids: string[]) =>
    when(() => {
      const joined = conversationsStore.getConversationById('agent-klara')?.conversationsInMergeView ?? [];
      return joined.length === ids.length && joined.every((one) => ids.includes(one.id));
    });
  await isJoinedWith('agent-klara', 'agent-klara-texts', id);

  // The app is offline while the number loses its owner and a second client of the same user
  // archives the SMS, so it can only learn of both after the network is back.
  setNetwork('none');
  giveNumberTo(undefined);
  const twin = await (await signInElsewhere('agent@example.com')).XMPP.getClient();
  await twin.closeConversation(id);
  setNetwork('wifi');
  // The conversation is marked as read while the reload is still under way. Waiting for the end of
  // the reload would miss the race.
  await when(() => conversationsStore.conversationListReloadState === 'LOADING');
  conversationsStore.markAsRead(id);
  await isJoinedWith('agent-klara', 'agent-klara-texts');
});

test('race: a number stays apart from its former owner though the news of their joining are read late', async () => {
  const { conversationsStore } = await startSignedIn();
  const { conversation: id } = getService().control.smsArrives({ from: number, to: 'agent', text: 'Hi' });
  await when(() => !!conversationsStore.getConversationById(id));
  const { Conversations } = await getCoreClient();
  // Replaced once the held call is made. Calling it earlier would do nothing and leave that call
  // hanging.
  let goOn = () => {};
  const isReading = new Promise<void>((begin) => {
    // Holds back just the next request for the settings: begin tells the test that it was made,
    // and goOn lets it be answered. Later requests take the usual way.
    jest.spyOn(Conversations, 'getNotificationsSettings').mockImplementationOnce(() => {
      begin();
      return new Promise((resolve) => {
        goOn = () => resolve({});
      });
    });
  });
  giveNumberTo('anna-berg');
  await isReading;
  cutLinks();
  // The number is taken away while the news of the joining are still being read, and the list is
  // then reloaded without the owner.
  giveNumberTo(undefined);
  // LOADING is awaited first, because the state is still LOADED from the start and the next line
  // would be satisfied at once.
  await when(() => conversationsStore.conversationListReloadState === 'LOADING');
  await when(() => conversationsStore.conversationListReloadState === 'LOADED');
  goOn();
  // The chat must stay away, and there is no event to wait for when nothing happens. The pause
  // gives the late answer time to do its harm.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(conversationsStore.getConversationById(id)!.joinedChat?.id).toBeUndefined();
});

test('race: a number leaves a chat that it was joined with before the service told of it', async () => {
  const { conversationsStore } = await startSignedIn();
  const { conversation: id } = getService().control.smsArrives({ from: number, to: 'agent', text: 'Hi' });
  await when(() => !!conversationsStore.getConversationById(id));
  const joinedChat = () => conversationsStore.getConversationById(id)!.joinedChat?.id;
  giveNumberTo('zoe');
  await when(() => joinedChat() === 'agent-zoe');
  // Joins both conversations under an id that the service never sent, so parting them can't depend
  // on the service naming it.
  for (const one of [id, 'agent-zoe']) {
    conversationsStore.getConversationById(one)!.setTempMergeViewId('known only here');
  }
  giveNumberTo(undefined);
  await when(() => joinedChat() === undefined);
});

test('race: who gets a number while the list is loaded stays there, though its SMS are archived', async () => {
  const { conversationsStore } = await startSignedIn();
  const { conversation: id } = getService().control.smsArrives({ from: number, to: 'agent', text: 'Hi' });
  const find = () => conversationsStore.getConversationById(id);
  await when(() => !!find());
  await conversationsStore.archiveConversation(find()!);
  await when(() => !find());

  // Deliberately not awaited: the number gets its owner while the list is being loaded.
  const reload = conversationsStore.getConversations();
  giveNumberTo('anna-berg');
  await reload;
  await when(() => !!find()?.joinedChat);
  // The row has been found joined by now. The pause leaves time for a late result of the reload to
  // remove it again.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(conversationsStore.renderedConversations.map((row) => row.id)).toContain('agent-anna-berg');
});

test('people are called by their present names, also those who have left', async () => {
  const change = (sql: string) => getService().act(() => getService().site.db.run(sql));
  // Both changes to the members come before the sign-in, so the app never sees Saga as a present
  // member of the group and still has to name her as the author of old messages.
  change("UPDATE members SET affiliation = 'none' WHERE jid LIKE 'saga@%'");
  change(
    "UPDATE members SET jid = 'agent@chat.kalvora.example' WHERE conversation_id = 'harbour-street' AND jid LIKE 'viktor@%'",
  );
  const { conversationPeopleStore, conversationsStore, peopleStore } = await startSignedIn();
  const group = (await conversationsStore.downloadConversationById('harbour-street'))!;
  await conversationsStore.getMessagesForConversation({ conversation: group });
  await when(() => group.messages.some(({ messageAuthor }) => messageAuthor.name === 'Saga Lindqvist'));

  const klara = 'klara@chat.kalvora.example';
  change("UPDATE customers SET first_name = 'Walter', last_name = '' WHERE id = 'c-okonkwo'");
  // Klara moves to Saga's account. She thereby becomes unknown to peopleStore, while
  // conversationPeopleStore must keep her name.
  change("UPDATE users SET account_id = (SELECT account_id FROM users WHERE id = 'saga') WHERE id = 'klara'");
  change(
    "UPDATE accounts SET name = 'Saga & Co' WHERE id = (SELECT account_id FROM users WHERE id = 'saga')",
  );
  cutLinks();
  await when(() => conversationsStore.getConversationById('agent-okonkwo')!.name === 'Walter');
  await when(() => peopleStore.getPersonByJid(klara).isUnknown);
  expect(conversationPeopleStore.getConversationPersonByJid(klara).name).toBe('Klara Sandberg');
  const saga = conversationPeopleStore.getLimitedConversationPersonByJid('saga@chat.kalvora.example');
  // The check of the class comes first, since the company's name is read from a LimitedUser.
  await when(() => saga instanceof LimitedUser && saga.companyName === 'Saga & Co');
});

test('a guest’s new name shows with their next message, and in their SMS', async () => {
  const { conversationsStore } = await startSignedIn();
  const { site } = getService();
  const guest = conversationsStore.getConversationById('agent-okonkwo')!;
  const rename = (first_name: string) =>
    getService().act(() => site.db.update('customers', 'c-okonkwo', { first_name, last_name: '' }));
  // With both names empty the guest is called by their number, which the test then takes from the
  // row to send the SMS from.
  rename('');
  cutLinks();
  await when(() => guest.name.startsWith('+'));
  const mobile = guest.name;
  // This time the links aren't cut after the renaming: the guest's next message has to bring the
  // name.
  rename('Walter');
  getService().act(() =>
    post(site, conversationById(site, guest.id)!, { id: 'hello', author: guest.jid!.bare, body: 'Hello' }),
  );
  await when(() => guest.name === 'Walter');

  getService().control.smsArrives({ from: mobile, to: 'agent', text: 'And by SMS' });
  await when(() => {
    const [row] = conversationsStore.renderedConversations;
    return row!.isConversationWithPhone && row!.name === 'Walter';
  });
});

test('after random changes of numbers a phone in use shows the same names as a new installation', async () => {
  holdTime();
  /** By number: how its row is called, and what is shown as one with it. */
  const look = async ({ conversationsStore }: StoreRegistry) => {
    await pass(60_000);
    // Loads the remaining pages, or a row further down would be missing on one side and the
    // comparison would fail for no good reason.
    while (!conversationsStore.pages.isComplete) {
      await finish(conversationsStore.pages.loadNext());
    }
    // The ids are sorted, so that the order of joining doesn't count. A number without SMS yields
    // its own text and two undefined values.
    return numbers.map((local) => {
      const sms = [...conversationsStore.conversations.values()].find(({ jid }) => jid?.local === local);
      const row = conversationsStore.renderedConversations.find(
        (one) => sms && one.conversationsInMergeView.includes(sms),
      );
      return [local, row?.name, row?.conversationsInMergeView.map(({ id }) => id).sort()];
    });
  };
  // The fixed seed repeats the same course of steps in each run, so a failure can be reproduced.
  const random = randomFrom(1);
  const pick = <Item>(items: readonly Item[]): Item => items[random(items.length)]!;

  let stores = await finish(startSignedIn());
  // The steps read the variable stores when they run, not when the list is made, and so work on
  // the app started last.
  const steps = [
    () => giveNumberTo(pick(['zoe', 'viktor', 'klara', undefined]), pick(numbers)),
    () => getService().control.smsArrives({ from: pick(numbers), to: 'agent', text: 'Hi' }),
    () =>
      stores.conversationsStore
        .archiveConversation(pick(stores.conversationsStore.renderedConversations.slice(0, 4)))
        .catch(() => {}),
    () => cutLinks(),
  ];
  for (let round = 0; round < 5; round++) {
    for (let step = 0; step < 20; step++) {
      pick(steps)();
      // Without a pause the next step meets the unfinished work of the last one; the longer pauses
      // let more of it come to an end.
      await pass(pick([0, 100, 3000]));
    }
    // The phone in use is looked at before it is stopped and its storage cleared. Nothing changes
    // at the service in between, so the new installation must show the same. It then serves as the
    // phone in use in the next round.
    const used = await look(stores);
    await finish(stopApp());
    clearStorage();
    stores = await finish(startSignedIn());
    expect(used).toEqual(await look(stores));
  }
});
