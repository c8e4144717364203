/*
 * Fills an in-memory service with 100,000 messages and times its search for a rare and a frequent
 * word against reading the whole archive table. With a goal of one twentieth, a search that reads
 * every row would miss it.
 */
import { operations } from '../service/src/operations/index';
import { Service } from '../service/src/service';
import { measure, report } from './report';

const MESSAGES = 100_000;
const words = 'grinder invoice terrace pallet customer tasting roast harbour delivery sample'.split(' ');

/**
 * The squares of the places end in 0, 1, 4, 5, 6 or 9, so a message holds six of the ten words,
 * and invoice occurs for six numbers in ten. Only 0, 20,000, 40,000, 60,000 and 80,000 add
 * zeppelin.
 */
function text(number: number): string {
  const talk = Array.from({ length: 12 }, (_, place) => words[(number * 7 + place * place) % words.length]);
  return `${talk.join(' ')} ${number}${number % 20_000 ? '' : ' zeppelin'}`;
}

test('search', () => {
  const service = new Service({ database: ':memory:' });
  const { site } = service;
  const lines = Array.from({ length: MESSAGES }, (_, number) => ({
    id: site.archiveIds.next(site.now()),
    conversation_id: 'launch',
    kind: 'message',
    message_id: `bench-${number}`,
    author: 'elif@chat.kalvora.example',
    body: text(number),
  }));
  site.db.insertAll('archive', lines);

  const caller = { id: 'agent', jid: 'agent@chat.kalvora.example', accountId: 'brightwater', isGuest: false };
  const search = operations.get('SearchService.generalConversationSearch')!;
  const find = (wanted: string) =>
    search.run({ site, connection: undefined as never }, caller as never, [wanted]) as {
      messages: unknown[];
    };
  const reading = measure(() => site.db.all('SELECT * FROM archive'));
  for (const [what, wanted, count] of [
    ['a rare word', 'zeppelin', 5],
    ['a word of every other message', 'invoice', 100],
  ] as const) {
    // Some 60,000 messages hold invoice, so the count of 100 also checks that one answer is cut
    // off there.
    const finding = measure(() => expect(find(wanted).messages).toHaveLength(count));
    report(`Finding ${what} among 100,000 messages, to reading them all`, finding, reading, 1 / 20);
  }
  service.close();
});
