import { autorun } from 'mobx';
import { documentText, restoreDocument } from './document';
import { emptyMap, Model, observed, saved, savedList, savedMap, savedModel } from './model';

class Note extends Model {
  @saved accessor body = '';
  @observed accessor isSelected = false;
}

class PinnedNote extends Note {
  @saved accessor pinnedAt = 0;
}

class Topic extends Model {
  @saved accessor title = '';
  @savedList(() => Note) accessor notes: readonly Note[] = [];
  @savedModel((raw) => ('pinnedAt' in raw ? PinnedNote : Note)) accessor lead: Note | null = null;
}

class TopicsStore extends Model {
  @saved accessor loadState = 'NOT_LOADED';
  @savedMap(() => Topic) accessor topics = emptyMap<Topic>();
  @savedList(() => Note) accessor drafts: readonly Note[] = [];
  @savedMap<number>() accessor counts = emptyMap<number>();
}

function note(body: string, made = new Note()): Note {
  made.body = body;
  return made;
}

function filledStore(): TopicsStore {
  const store = new TopicsStore();
  const topic = new Topic();
  topic.title = 'Line\nbreak and "quotes",';
  topic.notes = [note('one'), note('two')];
  topic.lead = note('first', new PinnedNote());
  // Keys of digits change their place in a JavaScript object.
  store.topics.set('zebra', topic);
  store.topics.set('7', new Topic());
  store.drafts = [note('draft')];
  store.counts.set('a', 1);
  store.loadState = 'LOADED';
  return store;
}

function reread(store: TopicsStore): TopicsStore {
  const restored = new TopicsStore();
  restoreDocument(restored, documentText(store));
  return restored;
}

test('a document comes back as it was saved, in the same classes, whether or not it is read in between', () => {
  const text = documentText(filledStore());
  const restored = reread(reread(filledStore()));

  expect(documentText(restored)).toBe(text);
  const topic = restored.topics.get('zebra')!;
  expect(topic.title).toBe('Line\nbreak and "quotes",');
  expect(topic.notes.map(({ body }) => body)).toEqual(['one', 'two']);
  expect(topic.lead).toBeInstanceOf(PinnedNote);
  expect([...restored.topics.keys()]).toEqual(['zebra', '7']);
  expect(restored.counts.get('a')).toBe(1);
  expect(documentText(restored)).toBe(text);
});

test('a document of another hand is read too, and one that was cut off is refused', () => {
  const store = filledStore();
  const restored = new TopicsStore();
  restoreDocument(restored, JSON.stringify(JSON.parse(documentText(store))));
  expect(restored.topics.get('zebra')?.notes).toHaveLength(2);

  const text = documentText(store);
  expect(() => restoreDocument(new TopicsStore(), text.slice(0, -20))).toThrow();

  for (const nothing of ['null', '3', '[]']) {
    const untouched = new TopicsStore();
    restoreDocument(untouched, nothing);
    expect(untouched.loadState).toBe('NOT_LOADED');
  }
});

test('a change anywhere below the store is reported and written, also in what was restored', () => {
  const store = reread(filledStore());
  documentText(store);
  const reports = jest.fn();
  store.onSavedChange = reports;
  const topic = store.topics.get('zebra')!;
  const changes: [string, () => void][] = [
    ['deep', () => (topic.notes[1]!.body = 'deep')],
    ['listed', () => (topic.notes = [...topic.notes, note('listed')])],
    ['mapped', () => store.topics.set('new', Object.assign(new Topic(), { title: 'mapped' }))],
    ['inNew', () => (store.topics.get('new')!.title = 'inNew')],
  ];
  for (const [word, change] of changes) {
    reports.mockClear();
    change();
    expect(reports).toHaveBeenCalled();
    expect(documentText(store)).toContain(word);
  }

  const removed = topic.notes[0]!;
  topic.notes = topic.notes.slice(1);
  reports.mockClear();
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
  expect(titles).toEqual(['', 'a']);
});
