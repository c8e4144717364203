/*
 * Times restoring saved documents against JSON.parse of their texts, and the write after one new
 * message against serialising the whole document. The models give the documents their shape, a map
 * of entries with nested messages, and a new StoredDocument yields them in full as its first
 * changes. The second part goes on from a restored document, since only what a document already
 * knows as saved can be left out of the next write.
 */
import { StoredDocument } from '../src/app/state/document';
import { emptyMap, Model, saved, savedList, savedMap, toRecord } from '../src/app/state/model';
import { measure, report } from './report';

class Message extends Model {
  @saved accessor id = '';
  @saved accessor archiveId = '';
  @saved accessor conversationId = '';
  @saved accessor from = '';
  @saved accessor body = '';
  @saved accessor channel = 'chat';
  @saved accessor timestampRaw = 0;
  @saved accessor references: object[] = [];
  @saved accessor acknowledgedStatus = 'ACKNOWLEDGED';
}

class Entry extends Model {
  @saved accessor id = '';
  @saved accessor name = '';
  @saved accessor address = '';
  @saved accessor phones: object[] = [];
  @savedList(() => Message) accessor messages: readonly Message[] = [];
}

class Store extends Model {
  @savedMap(() => Entry) accessor entries = emptyMap<Entry>();
}

function message(conversationId: string, number: number): Message {
  return Object.assign(new Message(), {
    id: `${conversationId}-message-${number}`,
    archiveId: `1b2c3d4e5f${number}`,
    conversationId,
    from: `${number % 7}.member@users.kalvora.example`,
    body: `Message ${number}: the delivery for Thursday is confirmed, see you at the loading bay.`,
    timestampRaw: 1_800_000_000_000 + number,
  });
}

function store(name: string, size: number, messages: number): Store {
  const made = new Store();
  for (let place = 0; place < size; place++) {
    const id = `${name}-${place}`;
    made.entries.set(
      id,
      Object.assign(new Entry(), {
        id,
        name: `Entry number ${place}`,
        address: `${id}@users.kalvora.example`,
        phones: [{ number: `+4670${place}`, type: 'mobile' }],
        messages: Array.from({ length: messages }, (_, number) => message(id, number)),
      }),
    );
  }
  return made;
}

test('saved state', () => {
  // Within this test the name saved means this list, not the decorator used above. It holds three
  // documents with 2,800 entries; only the conversations have messages, 15,000 in all.
  const saved = [store('conversation', 500, 30), store('member', 300, 0), store('contact', 2000, 0)].map(
    (filled) => new StoredDocument().takeChanges(filled),
  );

  const restoring = measure(() => {
    for (const { head, entries } of saved) {
      new StoredDocument().restore(new Store(), head, entries);
    }
  });
  // Joined into one array for each document, so the reference is three large parses and not
  // thousands of small ones.
  const texts = saved.map(({ entries }) => `[${entries.map(({ text }) => text).join(',')}]`);
  const parsing = measure(() => {
    for (const text of texts) {
      JSON.parse(text);
    }
  });
  report('Restoring all documents, to JSON.parse of the same texts', restoring, parsing, 1.5);

  const document = new StoredDocument();
  const conversations = new Store();
  document.restore(conversations, saved[0]!.head, saved[0]!.entries);
  let number = 1000;
  const writing = measure(() => {
    // The first run adds message 1000 to conversation-0, the next 1001 to conversation-1. Numbers
    // from 1000 on can't clash with the restored 0 to 29.
    const busy = conversations.entries.get(`conversation-${number % 500}`)!;
    busy.messages = [...busy.messages, message(busy.id, number++)];
    // Part of the timed run: only the conversation that got the message may be written, not the
    // other 499.
    expect(document.takeChanges(conversations).entries).toHaveLength(1);
  });
  const serialising = measure(() => JSON.stringify(toRecord(conversations)));
  report('The write after one new message, to serialising the document anew', writing, serialising, 0.05);
});
