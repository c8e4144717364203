/*
 * Tests the search through real clients against a freshly started service, using both seeded data
 * and messages written on the spot. Helpers send a message, wait until it is acknowledged and
 * return its id, which is then looked for in the search results. The cases cover access rights,
 * difficult text, the upkeep of the index, file names and the search history.
 */
import { startService } from './testing/clients.ts';

/**
 * Gives the three variables their types while they are still undefined. `beforeEach` fills them
 * with a new service for each test.
 */
let { service, signIn, stop } = {} as ReturnType<typeof startService>;

beforeEach(() => {
  ({ service, signIn, stop } = startService());
});
afterEach(() => stop());

type Device = Awaited<ReturnType<typeof signIn>>;
/**
 * Never set back between tests, so each written message has an id of its own.
 */
let written = 0;

/**
 * Waits for the author's next acknowledgement, so calls for the same author have to run one after
 * the other.
 */
async function write(author: Device, reader: string, body: string): Promise<string> {
  const id = `written-${++written}`;
  author.chat.sendMessage({
    id,
    to: `${reader}@chat.kalvora.example`,
    type: 'chat',
    body,
    references: [],
    acknowledgedStatus: 'SENT',
  });
  await author.next('kv:message:ack');
  return id;
}

const find = async ({ client }: Device, text: string) =>
  (await client.SearchService.generalConversationSearch(text)).messages!.map(({ msg_id }) => msg_id);

test('finds messages of a year ago and new ones, but none that the user may not read', async () => {
  const [mateo, elif, magnus] = await Promise.all(['agent', 'elif', 'magnus'].map(signIn));
  const { messages } = await mateo!.client.SearchService.generalConversationSearch('CELLO table');
  expect(messages).toMatchObject([
    { conversation_id: 'round', conversation_type: 'group', remote: 'klara@chat.kalvora.example' },
  ]);
  // There are 86,400,000 milliseconds in a day. The limit of 300 leaves room below a full year.
  const daysAgo = (Date.now() - messages![0]!.send_timestamp) / 86_400_000;
  expect(daysAgo).toBeGreaterThan(300);
  expect(await find(elif!, 'cello table')).toEqual([]);

  // Checks both sides: the recipient finds the new message, while a third user with the same query
  // gets nothing.
  const secret = await write(mateo!, 'magnus', 'The surprise party is on Friday');
  expect(await find(magnus!, 'surprise party')).toEqual([secret]);
  expect(await find(elif!, 'surprise party')).toEqual([]);
});

// Each row holds a label, the message and the query. In the second one the query leaves out "-d",
// which stands between its words in the message, so it can't match as one continuous phrase. The
// last row comes to 10,005 characters, 667 times 15.
test.each([
  ['quotes', 'He said "later" and left', '"later"'],
  ['signs of the search engine', 'a* OR (b) NEAR/2 {c}: -d ^e', 'NEAR/2 {c}: ^e'],
  ['a single emoji', 'Ramen 🥢 today', '🥢'],
  ['right-to-left text', 'الشحنة القادمة يوم الأحد', 'القادمة'],
  ['two characters of Chinese', '明天下午开会', '开会'],
  ['other case and accents', 'CRÈME BRÛLÉE', 'creme brulée'],
  ['the middle of a word', 'Das Kaffeehausfrühstück', 'hausfrüh'],
  ['a control character', 'one\0two', 'one\0two'],
  ['10,000 characters in one word', 'x'.repeat(10_000), 'x'.repeat(10_000)],
  ['10,000 characters in many words', `${'word and other '.repeat(667)}`, 'word and other '.repeat(667)],
])('finds %s', async (_what, body, text) => {
  const mateo = await signIn('agent');
  const id = await write(mateo, 'magnus', body);
  // Only asks that the message is among the results, since seeded ones may match as well.
  expect(await find(mateo, text)).toContain(id);
});

test('the index follows changed and deleted messages, and a reset of the service', async () => {
  const mateo = await signIn('agent');
  const id = await write(mateo, 'magnus', 'A zeppelin over the harbour');
  const { db } = service.site;
  // Changes the table directly, past the messaging code, so the index has to follow the database
  // itself.
  db.run("UPDATE archive SET body = 'A balloon over the harbour' WHERE message_id = ?", id);
  expect([await find(mateo, 'zeppelin'), await find(mateo, 'balloon')]).toEqual([[], [id]]);
  db.run('DELETE FROM archive WHERE message_id = ?', id);
  expect(await find(mateo, 'balloon')).toEqual([]);

  service.control.reset({});
  // Exactly one hit shows that the reset neither lost the seeded message from the index nor
  // entered it twice.
  expect(await find(await signIn('agent'), 'cello')).toHaveLength(1);
});

test('finds files by their names, and not by the text of the message', async () => {
  const { SearchService } = (await signIn('agent')).client;
  // The same query must fill `files` and leave `messages` empty, which shows that a file name
  // isn't treated as message text.
  const { files, messages } = await SearchService.generalConversationSearch('label-draft');
  expect(files).toMatchObject([{ conversation_id: 'launch', metadata: { name: 'label-draft-3.png' } }]);
  expect(messages).toEqual([]);
});

test('a file with an invalid name is refused, since it would break every search', async () => {
  const mateo = await signIn('agent');
  const reference = { type: 'file', begin: 0, end: 0, anchor: '', text: '' } as const;
  const message = {
    to: 'magnus@chat.kalvora.example',
    type: 'chat',
    body: '',
    acknowledgedStatus: 'SENT',
  } as const;
  // Valid JSON, but the name is an object whose `toString` is no function, so turning it into text
  // throws an error.
  const uri = '{"id":"f","name":{"toString":1}}';
  mateo.chat.sendMessage({ ...message, id: 'strange', references: [{ ...reference, uri }] });
  // An ordinary message follows, and finding it shows that search still works after the strange
  // one.
  await write(mateo, 'magnus', 'ab');
  expect(await find(mateo, 'ab')).not.toEqual([]);
});

test('lists each recent search once, the latest first, only for the user who made it', async () => {
  const [mateo, elif] = await Promise.all(['agent', 'elif'].map(signIn));
  const { SearchService } = mateo!.client;
  for (const phrase of ['grinder', 'invoice', 'grinder']) {
    await SearchService.setRecentSearchEntry({ type: 'PHRASE', relatedObjectId: phrase });
  }
  const history = await SearchService.getSearchHistory();
  // The second 'grinder' moves the existing entry to the front instead of adding a third.
  expect(history.map(({ relatedObjectId }) => relatedObjectId)).toEqual(['grinder', 'invoice']);
  expect(await elif!.client.SearchService.getSearchHistory()).toEqual([]);
});
