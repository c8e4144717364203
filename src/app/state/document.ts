import { ObservableMap, runInAction } from 'mobx';
import {
  fill,
  isRecord,
  type Model,
  type SavedEntry,
  type SavedField,
  savedFieldsOf,
  toJson,
  toText,
  UnreadEntries,
} from './model';

/** One model of a store's map, or a page of its list, as storage keeps it. */
export interface StoredEntry {
  /** The saved field, a colon, and the model's key or the page's number. */
  name: string;
  /** Puts the entries of a field in order. */
  place: number;
  /** Each model is one line. */
  text: string;
}

/**
 * Thousands of colleagues or contacts stand in one list. Storage takes long for each entry, so they share some; they
 * change rarely, and then a page is written quickly.
 */
const PAGE_SIZE = 100;

/** What storage has to do to hold a store's present state. */
export interface DocumentChanges {
  /** Storage may hold more of this document than we know of: it goes first. */
  replacesAll: boolean;
  /** The saved fields other than the models of maps and lists. */
  head: string;
  entries: StoredEntry[];
  removed: string[];
}

/**
 * What storage holds of one store. Thousands of models stand in a document while one of them changes, and merely
 * copying the text of all others takes longer than a phone has between two typed letters. So the models are kept
 * apart, a text is made anew only when something in the model has changed, and only such entries are written.
 */
export class StoredDocument {
  private isKnown = false;
  private fields = new Map<string, Map<string, StoredEntry>>();
  private lastPlace = 0;

  /** Sets the store's saved fields from storage. Yields what is no JSON, which costs nothing but itself. */
  restore(store: Model, head: string, entries: readonly StoredEntry[]): StoredEntry[] {
    const unreadable: StoredEntry[] = [];
    let raw: Record<string, unknown> = {};
    try {
      const parsed: unknown = JSON.parse(head);
      raw = isRecord(parsed) ? parsed : {};
    } catch {
      unreadable.push({ name: 'head', place: 0, text: head });
    }
    const read = new Map<string, SavedEntry[]>();
    for (const entry of entries) {
      const colon = entry.name.indexOf(':');
      const [field, key] = [entry.name.slice(0, colon), entry.name.slice(colon + 1)];
      const models = getOrMake(read, field, () => []);
      let isDamaged = false;
      for (const text of entry.text.split('\n')) {
        try {
          models.push({ key, raw: JSON.parse(text), text });
        } catch {
          isDamaged = true;
        }
      }
      if (isDamaged) {
        unreadable.push(entry);
      }
      getOrMake(this.fields, field, () => new Map()).set(key, entry);
      this.lastPlace = Math.max(this.lastPlace, entry.place);
    }
    this.isKnown = unreadable.length === 0;
    const keptApart = savedFieldsOf(store).filter(isKeptApart);
    for (const [field, models] of read) {
      if (keptApart.some(({ name }) => name === field)) {
        raw[field] = new UnreadEntries(models);
      } else {
        // An earlier version of the app kept it apart; the next write removes that.
        raw[field] ??= models.map((model) => model.raw);
        this.isKnown = false;
      }
    }
    runInAction(() => fill(store, raw));
    return unreadable;
  }

  takeChanges(store: Model): DocumentChanges {
    const changes: DocumentChanges = { replacesAll: !this.isKnown, head: '', entries: [], removed: [] };
    if (!this.isKnown) {
      this.fields.clear();
    }
    const head: Record<string, unknown> = {};
    for (const field of savedFieldsOf(store)) {
      if (!isKeptApart(field)) {
        head[field.name] = toJson(field.peek(store));
      } else if (!this.isKnown || !(field.peek(store) instanceof UnreadEntries)) {
        const stored = getOrMake(this.fields, field.name, () => new Map());
        this.compare(field.name, field.read(store), stored, changes);
      }
    }
    changes.head = JSON.stringify(head);
    this.isKnown = true;
    return changes;
  }

  /** A write has failed: nobody knows what storage holds now. */
  forget(): void {
    this.isKnown = false;
  }

  private compare(
    field: string,
    value: unknown,
    stored: Map<string, StoredEntry>,
    changes: DocumentChanges,
  ): void {
    const isMap = value instanceof ObservableMap;
    const kept = new Set<string>();
    for (const [key, text] of textsOf(value)) {
      kept.add(key);
      const former = stored.get(key);
      if (former?.text !== text) {
        const place = isMap ? (former?.place ?? ++this.lastPlace) : Number(key);
        const entry = { name: `${field}:${key}`, place, text };
        stored.set(key, entry);
        changes.entries.push(entry);
      }
    }
    for (const [key, entry] of stored) {
      if (!kept.has(key)) {
        stored.delete(key);
        changes.removed.push(entry.name);
      }
    }
  }
}

/** What storage keeps of a map or list, by key. */
function* textsOf(value: unknown): Iterable<[key: string, text: string]> {
  const models = value as ObservableMap<string, Model> | readonly Model[];
  if (models instanceof ObservableMap) {
    for (const [key, model] of models) {
      if (!model.isTransient) {
        yield [key, toText(model)];
      }
    }
    return;
  }
  const texts = models.filter(({ isTransient }) => !isTransient).map(toText);
  for (let start = 0; start < texts.length; start += PAGE_SIZE) {
    yield [String(start / PAGE_SIZE), texts.slice(start, start + PAGE_SIZE).join('\n')];
  }
}

/** One model may change without the others. */
function isKeptApart({ kind }: SavedField): boolean {
  return Boolean(kind.modelClassOf) && kind.shape !== 'model' && !kind.isWhole;
}

function getOrMake<K, V>(map: Map<K, V>, key: K, make: () => V): V {
  const held = map.get(key);
  if (held !== undefined) {
    return held;
  }
  const made = make();
  map.set(key, made);
  return made;
}
