/*
 * Runs the app against the test service on a held clock and checks when something that could not
 * go out is sent by itself and when it waits for the user. The table test cuts the network, writes
 * one text, lets time pass or the customer change hands, restores the network and counts the
 * copies in the service's archive. It then resends by hand, after which exactly one copy must be
 * there. The second test follows a file whose upload breaks off in the background.
 */
import { userAddress } from '../../../service/src/messaging/addresses';
import { setNetwork } from '../../platform/device/__mocks__/network';
import { setAppState } from '../../platform/lifecycle/__mocks__/appState';
import { finish, getService, holdTime, pass, signIn, startApp, stopApp } from '../../testing/app';
import { sendFile } from './sendFile';
import { sendText } from './sendText';

const SECOND = 1000;
const MINUTE = 60 * SECOND;

const takeAway = (id: string) =>
  getService().site.db.run(
    'UPDATE csg_conversations SET assigned = ? WHERE id = ?',
    userAddress('hanna'),
    id,
  );
const nothing = () => {};
/** The phone has suspended the app, whose timers stand still. */
const sleep = () => jest.setSystemTime(Date.now() + 180 * MINUTE);

// Five minutes without a connection still let the text go out, three hours do not. The row with
// `sleep` has an outage of ten seconds only, but the clock has jumped by 180 minutes, so the
// text's age has to follow the clock and not the timers that ran. A customer who changes hands
// meanwhile stops the text; one who was a colleague's already when it was written does not.
test.each`
  reader                      | outage          | meanwhile   | isEnded  | amount
  ${'a colleague'}            | ${5 * MINUTE}   | ${nothing}  | ${false} | ${1}
  ${'a colleague'}            | ${180 * MINUTE} | ${nothing}  | ${false} | ${0}
  ${'a colleague'}            | ${180 * MINUTE} | ${nothing}  | ${true}  | ${0}
  ${'a colleague'}            | ${10 * SECOND}  | ${sleep}    | ${false} | ${0}
  ${'a customer'}             | ${5 * MINUTE}   | ${nothing}  | ${false} | ${1}
  ${'a customer'}             | ${5 * MINUTE}   | ${nothing}  | ${true}  | ${1}
  ${'a customer'}             | ${5 * SECOND}   | ${takeAway} | ${false} | ${0}
  ${'a customer'}             | ${5 * MINUTE}   | ${takeAway} | ${true}  | ${0}
  ${'a colleague’s customer'} | ${5 * SECOND}   | ${nothing}  | ${false} | ${1}
`(
  'written to $reader without a connection, a text goes out $amount times by itself after $outage ms, and once when the user says so ($meanwhile.name, ended: $isEnded)',
  async ({ reader, outage, meanwhile, isEnded, amount }) => {
    holdTime();
    let stores = await finish(startApp());
    await finish(signIn('agent@example.com'));
    await pass(5 * SECOND);
    const { conversation: customer } = getService().control.customerWrites({ text: 'Hi', csg: 'orders' });
    const find = () =>
      reader === 'a colleague'
        ? stores.conversationsStore.getConversationByJid(userAddress('amara'))!
        : stores.csgConversationsStore.getConversationById(customer)!;
    if (reader === 'a colleague’s customer') {
      takeAway(customer);
      await pass(SECOND);
      stores.csgConversationsStore.activeConversationJid = find().jid!.bare;
    } else {
      await pass(SECOND);
      const { csgConversationsStore: store } = stores;
      await finish(store.assignConversation(store.getConversationById(customer)!));
    }
    const countDelivered = () =>
      getService().site.db.all("SELECT id FROM archive WHERE body = 'Back in a minute'").length;

    setNetwork('none');
    await pass(SECOND);
    // Not awaited, as nothing can answer it without a network, and a rejection must not fail the
    // test.
    sendText(find(), { text: 'Back in a minute', references: [] }).catch(() => {});
    await pass(SECOND);
    if (isEnded) {
      await finish(stopApp());
    }
    meanwhile(customer);
    await pass(outage);
    setNetwork('wifi');
    // `find` reads this variable at each call, so from here on it looks into the stores of the
    // restarted app.
    if (isEnded) {
      stores = await finish(startApp());
    }
    await pass(30 * SECOND);
    expect(countDelivered()).toBe(amount);
    expect(find().hasUnsentMessage).toBe(amount === 0);

    // Where the text has gone out already, the count must stay 1; where it waited, this takes it
    // from 0 to 1.
    find()
      .resendMessage(find().pendingMessages[0]?.messageId ?? '')
      .catch(() => {});
    await pass(5 * SECOND);
    expect(countDelivered()).toBe(1);
  },
  30_000,
);

test('a file waits for the user when a colleague has got the customer before its upload is repeated', async () => {
  holdTime();
  const { csgConversationsStore: store, peopleStore } = await finish(startApp());
  await finish(signIn('agent@example.com'));
  await pass(5 * SECOND);
  const { conversation: id } = getService().control.customerWrites({ text: 'Hi', csg: 'orders' });
  await pass(SECOND);
  const conversation = store.getConversationById(id)!;
  await finish(store.assignConversation(conversation));
  const upload = jest.spyOn(globalThis, 'fetch').mockImplementation(async () => {
    await new Promise((resolve) => setTimeout(resolve, SECOND));
    throw new Error('Suspended');
  });
  sendFile(conversation, { uri: 'file:///a.png', name: 'a.png', type: 'image/png' }).catch(() => {});
  await pass(0);
  setAppState('background');
  store.setAssignedPersonToConversation(conversation, peopleStore.getPersonByJid(userAddress('hanna')));
  await pass(5 * SECOND);
  setAppState('active');
  await pass(SECOND);
  // A second call would mean that the upload was repeated for a customer who is no longer the
  // user's.
  expect(upload).toHaveBeenCalledTimes(1);
  expect(conversation.hasUnsentMessage).toBe(true);
});
