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

/** One model of a store's map or list, as storage keeps it. */
export interface StoredEntry {
  /** The saved field, a colon, and the model's key or position in it. */
  name: string;
  /** Puts the entries of a field in order. */
  place: number;
  text: string;
}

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
 * copying the text of all others takes longer than a phone has between two typed letters. So each model is kept
 * apart, its text is made anew only when something in it has changed, and only such texts are written.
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
    const read = new Map<string, Required<SavedEntry>[]>();
    for (const entry of entries) {
      const colon = entry.name.indexOf(':');
      const [field, key] = [entry.name.slice(0, colon), entry.name.slice(colon + 1)];
      try {
        const value: unknown = JSON.parse(entry.text);
        getOrMake(read, field, () => []).push({ key, raw: value, text: entry.text });
        getOrMake(this.fields, field, () => new Map()).set(key, entry);
        this.lastPlace = Math.max(this.lastPlace, entry.place);
      } catch {
        unreadable.push(entry);
      }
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
    const models = value as ObservableMap<string, Model> | readonly Model[];
    let kept = 0;
    for (const [key, model] of models.entries()) {
      if (model.isTransient) {
        continue;
      }
      kept++;
      const text = toText(model);
      const former = stored.get(String(key));
      if (former?.text !== text) {
        const place = isMap ? (former?.place ?? ++this.lastPlace) : Number(key);
        const entry = { name: `${field}:${key}`, place, text };
        stored.set(String(key), entry);
        changes.entries.push(entry);
      }
    }
    if (stored.size > kept) {
      for (const [key, entry] of stored) {
        const model: Model | undefined = isMap ? value.get(key) : (value as readonly Model[])[Number(key)];
        if (!model || model.isTransient) {
          stored.delete(key);
          changes.removed.push(entry.name);
        }
      }
    }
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
