/*
 * Checks that a tree of models survives being stored, that only changes are written, and that
 * changes are reported. A test fills a `TopicsStore`, and the `Shelf` plays the storage: it
 * applies the changes that a `StoredDocument` yields, and restores a new store from nothing but
 * the head and the entries. The models below use each kind of saved field, so that one store
 * covers them together.
 */
import { autorun } from 'mobx';
import { StoredDocument, type StoredEntry } from './document';
import {
  emptyMap,
  indexSaved,
  Model,
  observed,
  saved,
  savedList,
  savedMap,
  savedModel,
  savedWhole,
} from './model';

class Note extends Model {
  @saved accessor body = '';
  /**
   * Observed but not saved: a change here must not be reported as one to be stored.
   */
  @observed accessor isSelected = false;
}

class PinnedNote extends Note {
  @saved accessor pinnedAt = 0;
}

class Topic extends Model {
  @saved accessor title = '';
  @savedList(() => Note) accessor notes: readonly Note[] = [];
  /**
   * The class is chosen by the raw data: `pinnedAt` is saved by `PinnedNote` only, so its presence
   * tells the two apart.
   */
  @savedModel((raw) => ('pinnedAt' in raw ? PinnedNote : Note)) accessor lead: Note | null = null;

  override get isTransient(): boolean {
    return this.title === 'passing';
  }
}

/**
 * Topics and drafts are stored as entries of their own, named like "topics:zebra"; the load state,
 * the counts and the signs stay in the head.
 */
class TopicsStore extends Model {
  @saved accessor loadState = 'NOT_LOADED';
  @savedMap(() => Topic) accessor topics = emptyMap<Topic>();
  @savedList(() => Note) accessor drafts: readonly Note[] = [];
  @savedMap<number>() accessor counts = emptyMap<number>();
  @savedWhole(() => Note) accessor signs: readonly Note[] = [];
}

function note(body: string, made = new Note()): Note {
  made.body = body;
  return made;
}

function filledStore(): TopicsStore {
  const store = new TopicsStore();
  const topic = new Topic();
  // A line break, quotes and a comma are what a careless text format would trip over.
  topic.title = 'Line\nbreak and "quotes",';
  topic.notes = [note('one'), note('two')];
  topic.lead = note('first', new PinnedNote());
  // Keys of digits change their place in a JavaScript object.
  store.topics.set('zebra', topic);
  store.topics.set('7', new Topic());
  store.drafts = [note('draft')];
  store.counts.set('a', 1);
  store.signs = [note('stop'), note('go')];
  store.loadState = 'LOADED';
  return store;
}

/** Storage as it stands after each write of one store. */
class Shelf {
  head = '{}';
  entries = new Map<string, StoredEntry>();
  private document = new StoredDocument();

  /**
   * The order matters: everything old goes first, then what was removed, then the new entries come
   * in. The entries are returned so that a test can see how much was written.
   */
  write(store: TopicsStore): StoredEntry[] {
    const changes = this.document.takeChanges(store);
    this.head = changes.head;
    if (changes.replacesAll) {
      this.entries.clear();
    }
    for (const name of changes.removed) {
      this.entries.delete(name);
    }
    for (const entry of changes.entries) {
      this.entries.set(entry.name, entry);
    }
    return changes.entries;
  }

  restore(): TopicsStore {
    this.document = new StoredDocument();
    const store = new TopicsStore();
    // A rewritten entry keeps its old position in a `Map`, so the order has to come from `place`.
    this.document.restore(
      store,
      this.head,
      [...this.entries.values()].sort((a, b) => a.place - b.place),
    );
    return store;
  }
}

test('a store comes back as it was saved, in the same classes and order, whether or not it is read in between', () => {
  const shelf = new Shelf();
  shelf.write(filledStore());
  // This store is written before anything in it was read, and restoring alone must not count as a
  // change. The last line of the test asks the same after reading.
  expect(shelf.write(shelf.restore())).toEqual([]);
  const restored = shelf.restore();

  const topic = restored.topics.get('zebra')!;
  expect(topic.title).toBe('Line\nbreak and "quotes",');
  expect(topic.notes.map(({ body }) => body)).toEqual(['one', 'two']);
  expect(topic.lead).toBeInstanceOf(PinnedNote);
  expect([...restored.topics.keys()]).toEqual(['zebra', '7']);
  expect(restored.drafts[0]?.body).toBe('draft');
  expect(restored.counts.get('a')).toBe(1);
  expect(restored.signs.map(({ body }) => body)).toEqual(['stop', 'go']);
  expect(restored.loadState).toBe('LOADED');
  expect(shelf.write(restored)).toEqual([]);
});

test('only what has changed is written, and what is gone goes from storage too', () => {
  const shelf = new Shelf();
  shelf.write(filledStore());
  const store = shelf.restore();

  // Notes have no entry of their own here: the change of one rewrites the topic that holds it.
  store.topics.get('zebra')!.notes[1]!.body = 'changed deep below';
  expect(shelf.write(store).map(({ name }) => name)).toEqual(['topics:zebra']);

  store.topics.delete('zebra');
  store.drafts = [note('a'), note('b')];
  shelf.write(store);
  // The list shrinks from two notes to one: neither the old first note nor a second "b" may come
  // back.
  store.drafts = [note('b')];
  shelf.write(store);
  const restored = shelf.restore();
  expect([...restored.topics.keys()]).toEqual(['7']);
  expect(restored.drafts.map(({ body }) => body)).toEqual(['b']);
});

test('a long list stands on a few pages, also where an earlier version has kept each of its models by itself', () => {
  const shelf = new Shelf();
  const bodies = Array.from({ length: 1234 }, (_, place) => `${place}\n"${place}"`);
  for (const [place, body] of bodies.entries()) {
    // The older form, with one entry for each model: "drafts:0" to "drafts:1233".
    shelf.entries.set(`drafts:${place}`, { name: `drafts:${place}`, place, text: JSON.stringify({ body }) });
  }
  const bodiesOf = ({ drafts }: TopicsStore) => drafts.map(({ body }) => body);
  let store = shelf.restore();
  expect(bodiesOf(store)).toEqual(bodies);
  shelf.write(store);
  // With at most 19 entries for 1234 notes, a page holds about 65 or more on average.
  expect(shelf.entries.size).toBeLessThan(20);
  store = shelf.restore();
  expect(bodiesOf(store)).toEqual(bodies);

  store.drafts[700]!.body = 'changed';
  // One changed note costs one page, not the whole list.
  expect(shelf.write(store)).toHaveLength(1);
  // Keeps the places 0 to 700, so the changed note becomes the last one and the list ends within
  // what was stored.
  store.drafts = store.drafts.slice(0, 701);
  shelf.write(store);
  expect(bodiesOf(shelf.restore())).toEqual([...bodies.slice(0, 700), 'changed']);
});

test('of a restored list, only the model that is asked for is built, and its change is saved', () => {
  const shelf = new Shelf();
  const saved = filledStore();
  saved.drafts = [note('a'), note('b'), note('c')];
  shelf.write(saved);
  const store = shelf.restore();
  // The spy still calls the real method; it counts how many notes are built from their stored data
  // from here on.
  const built = jest.spyOn(Note.prototype, 'recoverState');

  const findDraft = (body: string) => indexSaved<string, Note>(store, 'drafts', 'body').get(body);
  const b = findDraft('b')!;
  expect(b.body).toBe('b');
  expect(findDraft('b')).toBe(b);
  expect(findDraft('none')).toBeUndefined();
  // Three lookups among three notes have built one: the second found the same object, and a body
  // that isn't there builds nothing.
  expect(built).toHaveBeenCalledTimes(1);
  // The notes "a" and "c" are still unbuilt when this is written, and must be kept all the same.
  b.body = 'changed';
  shelf.write(store);
  expect(store.drafts[1]).toBe(b);
  expect(shelf.restore().drafts.map(({ body }) => body)).toEqual(['a', 'changed', 'c']);
});

test('storage holds no model for as long as it is transient', () => {
  const shelf = new Shelf();
  const store = filledStore();
  const topic = store.topics.get('7')!;
  // The entry is absent, then written, then taken away again, as the title changes.
  for (const title of ['passing', 'here to stay', 'passing']) {
    topic.title = title;
    shelf.write(store);
    expect(shelf.entries.has('topics:7')).toBe(title !== 'passing');
  }
});

test('a document in one piece, as earlier versions wrote it, is read and then kept apart', () => {
  const shelf = new Shelf();
  // Here the head holds the topics and drafts too. After the next write they have left it for
  // entries, and `signs`, which the old text lacks, appears with its default.
  shelf.head = JSON.stringify({
    loadState: 'LOADED',
    topics: { a: { title: 'old', notes: [{ body: 'one' }] }, broken: null },
    drafts: [{ body: 'draft' }],
    counts: { 1: 2 },
  });
  const store = shelf.restore();
  expect(store.topics.get('a')?.notes[0]).toBeInstanceOf(Note);
  expect(store.topics.has('broken')).toBe(false);
  shelf.write(store);
  expect(JSON.parse(shelf.head)).toEqual({ loadState: 'LOADED', counts: { 1: 2 }, signs: [] });
  expect(shelf.restore().topics.get('a')?.title).toBe('old');
});

test('a list that is kept whole by now takes the place of what was kept apart of it', () => {
  const shelf = new Shelf();
  const apart = ['old', 'older'].map((body, place) => ({
    name: `signs:${place}`,
    place,
    text: `{"body":"${body}"}`,
  }));
  const keepApart = () => {
    shelf.entries = new Map(apart.map((entry) => [entry.name, entry]));
  };
  keepApart();
  const store = shelf.restore();
  expect(store.signs.map(({ body }) => body)).toEqual(['old', 'older']);
  store.signs = [note('new')];
  shelf.write(store);
  expect(shelf.entries.size).toBe(0);
  // The old entries are back beside a head that has its own `signs`, as if their removal had
  // failed: the head wins.
  keepApart();
  expect(shelf.restore().signs.map(({ body }) => body)).toEqual(['new']);
});

test('what is damaged costs nothing but itself, and JSON that is no object sets nothing', () => {
  const entries = [
    { name: 'topics:a', place: 1, text: '{"title":"cut o' },
    { name: 'topics:b', place: 2, text: '{"title":"whole"}' },
  ];
  const store = new TopicsStore();
  const head = '{"loadState":"LOA';
  // What can't be parsed is handed back as text, the head first, and the entry after the damaged
  // one is still read.
  expect(new StoredDocument().restore(store, head, entries).map(({ text }) => text)).toEqual([
    head,
    entries[0]!.text,
  ]);
  expect([...store.topics.values()].map(({ title }) => title)).toEqual(['whole']);

  // All three are valid JSON, so parsing alone doesn't stop them; the store must keep its
  // defaults.
  for (const nothing of ['null', '3', '[]']) {
    const untouched = new TopicsStore();
    new StoredDocument().restore(untouched, nothing, []);
    expect(untouched.loadState).toBe('NOT_LOADED');
  }
});

test('a change anywhere below the store is reported, also in what was restored', () => {
  const shelf = new Shelf();
  shelf.write(filledStore());
  const store = shelf.restore();
  const reports = jest.fn();
  store.onSavedChange = reports;
  const topic = store.topics.get('zebra')!;
  // The order counts: the third change needs the note that the second has added at place 2, and
  // the last needs the topic that the fourth has put in.
  const changes: (() => void)[] = [
    () => {
      topic.notes[1]!.body = 'deep';
    },
    () => {
      topic.notes = [...topic.notes, note('listed')];
    },
    () => {
      topic.notes[2]!.body = 'deep in the new one';
    },
    () => store.topics.set('new', new Topic()),
    () => {
      store.topics.get('new')!.title = 'changed';
    },
  ];
  for (const change of changes) {
    reports.mockClear();
    change();
    expect(reports).toHaveBeenCalled();
  }

  const removed = topic.notes[0]!;
  topic.notes = topic.notes.slice(1);
  reports.mockClear();
  // The note has left the list, so its changes concern the store no longer.
  removed.body = 'nobody holds it';
  topic.notes[0]!.isSelected = true;
  expect(reports).not.toHaveBeenCalled();
});

test('what has read a field runs again when it changes, and only then', () => {
  const topic = new Topic();
  const titles: string[] = [];
  const stop = autorun(() => titles.push(topic.title));
  topic.title = 'a';
  topic.title = 'a';
  topic.notes = [note('x')];
  stop();
  // The first run gives the empty title, and the first "a" the second run. Setting an equal value,
  // or changing the notes, which the function doesn't read, adds nothing.
  expect(titles).toEqual(['', 'a']);
});
