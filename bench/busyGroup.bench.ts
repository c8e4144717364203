/*
 * Measures how many characters one more message writes to storage, and how many the next opening
 * of its group downloads, once after 30 others and once after 3,000. Two module-wide counters take
 * the amounts: a wrapper around the storage mock adds to one, a wrapper around the in-process
 * transport to the other. A counter is zeroed right before the step it is to count, so the order
 * of steps decides what is included. The second test divides by the amounts that the first has
 * left behind, so it can't run alone.
 */
import { registerTransport } from 'core-client';
import { inProcessTransport } from '../service/src/transport/inProcess';
import { buildSettings } from '../src/app/buildSettings';
import { ConversationScreenModel } from '../src/conversations/conversation/ConversationScreenModel';
import { storage } from '../src/platform/storage/__mocks__/storage';
import { navigateAction } from '../src/shell/navigation/navigationActions';
import { ScreenNavigation } from '../src/shell/navigation/ScreenNavigation';
import {
  finish,
  getService,
  holdTime,
  pass,
  restartApp,
  signIn,
  signInElsewhere,
  startApp,
} from '../src/testing/app';
import { report } from './report';

jest.setTimeout(120_000);

let written = 0;
let downloaded = 0;

const { writeChanges } = storage;
// The mock's own function was taken out above, so this replacement calls that one and not itself.
storage.writeChanges = async (key, changes) => {
  written += changes.head.length + changes.entries.reduce((sum, { text }) => sum + text.length, 0);
  await writeChanges(key, changes);
};

registerTransport(buildSettings.CORE_ENV, {
  filesAddress: '',
  open: (handlers) =>
    inProcessTransport(getService()).open({
      ...handlers,
      // Stands after the spread, which would otherwise put the uncounted handler back.
      onText(text) {
        downloaded += text.length;
        handlers.onText(text);
      },
    }),
});

interface Cost {
  written: number;
  downloaded: number;
}

/** Yields what one message costs in a group that has got so many others since the sign-in. */
async function measureAfter(others: number): Promise<Cost> {
  holdTime();
  await finish(startApp());
  await finish(signIn('agent@example.com'));
  await pass(5000);
  const { XMPP } = await finish(signInElsewhere('elif@example.com'));
  const colleague = await XMPP.getClient();
  const receive = (count: number) => {
    for (let left = count; left > 0; left--) {
      colleague.sendMessage({
        id: colleague.generateMessageId(),
        to: 'launch@rooms.kalvora.example',
        type: 'groupchat',
        body: 'The delivery for Thursday is confirmed, see you at the loading bay.',
        references: [],
        acknowledgedStatus: 'SENT',
      });
    }
    return pass(10_000);
  };
  await receive(others);
  written = 0;
  await receive(1);
  // Copies the amount written now, so writes during the restart don't count; the downloaded amount
  // is overwritten below.
  const cost = { written, downloaded };
  await XMPP.disconnect();

  const { conversationsStore, navigationStore } = await finish(restartApp());
  await pass(10_000);
  // Zeroed only after the restart has had its 10 seconds, so what the start itself downloads in
  // them stays out.
  downloaded = 0;
  const conversation = conversationsStore.getConversationById('launch')!;
  navigationStore.dispatch(navigateAction('Conversation', { conversation }));
  new ConversationScreenModel(new ScreenNavigation(navigationStore.getActiveRoute())).show();
  await pass(10_000);
  cost.downloaded = downloaded;
  return cost;
}

let few: Cost;

test('a group with 30 new messages', async () => {
  few = await measureAfter(30);
});

test('a group with 3,000 new messages', async () => {
  const many = await measureAfter(3000);
  const compare = (what: string, kind: keyof Cost) =>
    report(`${what} after 3,000 others, to after 30`, many[kind] / 1000, few[kind] / 1000, 1.5, 'kB');
  compare('What one message writes to storage', 'written');
  compare('What the next opening of its group downloads', 'downloaded');
});
