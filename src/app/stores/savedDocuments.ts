import { storage } from '../../platform/storage';
import { documentText, restoreDocument } from '../state/document';
import type { Model } from '../state/model';

const WRITE_DELAY_MS = 200;

/** Keeps one store's saved fields as a JSON text under a fixed key. */
class SavedDocument {
  private readonly key: string;
  private readonly store: Model;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private writing: Promise<void> = Promise.resolve();

  constructor(key: string, store: Model) {
    this.key = key;
    this.store = store;
    store.onSavedChange = () => {
      this.timer ??= setTimeout(() => this.write(), WRITE_DELAY_MS);
    };
  }

  async restore(): Promise<void> {
    let text: string | undefined;
    try {
      text = await storage.read(this.key);
      if (text !== undefined) {
        restoreDocument(this.store, text);
      }
    } catch (error) {
      console.error(`The saved "${this.key}" can't be read; it starts anew`, error);
      if (text !== undefined) {
        await storage.write(`${this.key}.unreadable`, text).catch(() => {});
      }
    }
  }

  /** Writes what has changed at once instead of when its time has come. */
  flush(): Promise<void> {
    if (this.timer !== undefined) {
      this.write();
    }
    return this.writing;
  }

  close(): void {
    clearTimeout(this.timer);
    this.store.onSavedChange = undefined;
  }

  private write(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const text = documentText(this.store);
    // One after another: a slow write must not end after a newer one.
    this.writing = this.writing
      .then(() => storage.write(this.key, text))
      .catch((error) => console.error(`"${this.key}" can't be saved`, error));
  }
}

let documents: SavedDocument[] = [];

/** Restores the stores' documents side by side and saves every later change of theirs. */
export async function restoreDocuments(stores: Iterable<[key: string, store: Model]>): Promise<void> {
  documents = Array.from(stores, ([key, store]) => new SavedDocument(key, store));
  await Promise.all(documents.map((document) => document.restore()));
}

/** The system may end the app at any moment once it is out of sight. */
export async function flushDocuments(): Promise<void> {
  await Promise.all(documents.map((document) => document.flush()));
}

/** Lets go of the stores, as the end of the app does. */
export function closeDocuments(): void {
  for (const document of documents) {
    document.close();
  }
  documents = [];
}
