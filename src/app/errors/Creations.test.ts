/*
 * Proves that repeating a creation whose answer was lost doesn't make the thing twice. The first
 * test goes through the stores for several kinds of things and counts at the service what is
 * there; the second drives the class directly to get two attempts to overlap.
 */
import { connectionLost } from 'core-client/failure';
import { userAddress } from '../../../service/src/messaging/addresses';
import { Company } from '../../people/customers/Company';
import type { StoreRegistry } from '../../start/storeRegistry';
import {
  cutLinks,
  finish,
  getService,
  holdAnswers,
  holdTime,
  pass,
  signIn,
  silenceLinks,
  startApp,
} from '../../testing/app';
import { Creations } from './Creations';

const countRows = (query: string) => getService().site.db.all(query).length;

/**
 * The count is a total, so the test compares it before and after.
 */
interface Making {
  make: (stores: StoreRegistry) => Promise<unknown>;
  count: () => number;
}

const things: Record<string, Making> = {
  'an invitation': {
    make: ({ inviteStore }) => inviteStore.sendInvite(['bob@example.org'], 'email'),
    count: () => getService().control.letters({ recipient: 'bob@example.org' }).length,
  },
  'a label': {
    make: ({ labelStore, userStore }) =>
      labelStore.saveLabelType({
        name: 'Nice',
        color: '#fd6fd4',
        isPrivate: false,
        isVisible: true,
        ownerId: userStore.accountId!,
      }),
    count: () => countRows("SELECT id FROM label_types WHERE name = 'Nice'"),
  },
  'a company': {
    make: ({ companiesStore }) => companiesStore.saveCompany(Object.assign(new Company(), { name: 'ACME' })),
    count: () => countRows("SELECT id FROM companies WHERE company LIKE '%ACME%'"),
  },
  'a group': {
    make: ({ conversationsStore }) =>
      conversationsStore.initOutgoingGroupConversation([
        { jid: userAddress('hanna') },
        { jid: userAddress('zoe') },
      ]),
    count: () => countRows("SELECT * FROM conversations WHERE kind = 'group'"),
  },
};

test.each(Object.entries(things))(
  '%s that is made again because no answer came is there once',
  async (_, { count, make }) => {
    holdTime();
    const stores = await finish(startApp());
    await finish(signIn('admin@example.com'));
    await pass(5000);
    const before = count();
    // The order matters: answers are held before the request is made, and released only once the
    // links are silent, so the service does the work but the app doesn't hear of it.
    const hear = holdAnswers();
    // Caught here already, since the failure comes while the test is still moving the time on.
    const lost = make(stores).catch((error) => error);
    await pass(1000);
    silenceLinks();
    hear();
    cutLinks();
    await pass(60_000);
    expect(await lost).toBeInstanceOf(Error);
    await finish(make(stores));
    expect(count() - before).toBe(1);
  },
);

test('race: what may be there although no answer came is looked for, also when another was made meanwhile', async () => {
  // An attempt is tied to the session, which is read from the app's stores.
  await startApp();
  const creations = new Creations<string>();
  const answer = Promise.withResolvers<string>();
  const lost = creations.make(
    async () => 'the first',
    () => answer.promise,
  );
  // Its success clears the note of a lost attempt while the first is still open. The first must
  // therefore note itself again when it fails, or the third would look for nothing.
  await creations.make(
    async () => 'the second',
    async () => {},
  );
  answer.reject(connectionLost());
  await expect(lost).rejects.toThrow();
  // Its own search isn't used: the one kept from the first attempt runs, and its result is handed
  // to the second function.
  const found = await creations.make(
    async () => 'the third',
    async (one) => one,
  );
  expect(found).toBe('the first');
});
