import { ObservableMap, runInAction } from 'mobx';
import {
  fill,
  isRecord,
  type Model,
  type SavedEntry,
  savedFieldsOf,
  toJson,
  toRecord,
  UnreadEntries,
} from './model';

/**
 * A store's saved fields as one JSON text. Each model that the store itself holds stands on a line of its own,
 * and its text is kept for as long as nothing in the model changes: after one new message only its
 * conversation is written out anew, and reading a document back gives every line's text for free.
 */
export function documentText(store: Model): string {
  const fields = savedFieldsOf(store).flatMap((field) => {
    const value = field.peek(store);
    const entries = field.kind.modelClassOf ? entryTexts(value) : undefined;
    if (entries) {
      const [open, close] = field.kind.shape === 'list' ? '[]' : '{}';
      return `${JSON.stringify(field.name)}:${open}\n${entries.join(',\n')}\n${close}`;
    }
    const text = JSON.stringify(toJson(value));
    return text === undefined ? [] : `${JSON.stringify(field.name)}:${text}`;
  });
  return `{\n${fields.join(',\n')}\n}`;
}

function entryTexts(value: unknown): string[] | undefined {
  if (value instanceof UnreadEntries) {
    return value.entries.map(({ key, text }) => (value.isList ? text : `${JSON.stringify(key)}:${text}`));
  }
  if (value instanceof ObservableMap) {
    return Array.from(value, ([key, model]) => `${JSON.stringify(String(key))}:${modelText(model)}`);
  }
  return Array.isArray(value) ? value.map(modelText) : undefined;
}

function modelText(model: Model): string {
  model.savedText ??= JSON.stringify(toRecord(model));
  return model.savedText;
}

/**
 * Sets a store's saved fields from its document. Fails when the text is no JSON; JSON that is no object sets
 * nothing.
 */
export function restoreDocument(store: Model, text: string): void {
  const raw = readLines(text) ?? JSON.parse(text);
  if (isRecord(raw)) {
    runInAction(() => fill(store, raw));
  }
}

/** Reads a text that `documentText` has made; nothing when it was made otherwise. */
function readLines(text: string): Record<string, unknown> | undefined {
  const lines = text.split('\n').map((line) => (line.endsWith(',') ? line.slice(0, -1) : line));
  if (lines[0] !== '{' || lines.at(-1) !== '}') {
    return undefined;
  }
  const raw: Record<string, unknown> = {};
  try {
    for (let place = 1; place < lines.length - 1; place++) {
      const line = lines[place]!;
      const isList = line.endsWith(':[');
      if (!isList && !line.endsWith(':{')) {
        Object.assign(raw, JSON.parse(`{${line}}`));
        continue;
      }
      const entries: Required<SavedEntry>[] = [];
      for (place++; lines[place] !== (isList ? ']' : '}'); place++) {
        if (lines[place]) {
          entries.push(isList ? readListEntry(lines[place]!) : readMapEntry(lines[place]!));
        }
      }
      raw[JSON.parse(line.slice(0, -2))] = new UnreadEntries(entries, isList);
    }
  } catch {
    return undefined;
  }
  return raw;
}

function readListEntry(text: string): Required<SavedEntry> {
  return { key: '', raw: JSON.parse(text), text };
}

function readMapEntry(line: string): Required<SavedEntry> {
  const [[key, raw]] = Object.entries(JSON.parse(`{${line}}`)) as [[string, unknown]];
  return { key, raw, text: line.slice(JSON.stringify(key).length + 1) };
}
