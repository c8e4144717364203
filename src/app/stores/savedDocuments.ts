import { storage } from '../../platform/storage';
import { StoredDocument } from '../state/document';
import type { Model } from '../state/model';

const WRITE_DELAY_MS = 200;
const LONGEST_WAIT_MS = 200;

/** Saving can wait until what has come in is drawn. Not every browser tells when that is. */
const whenIdle: (run: () => void) => void =
  typeof requestIdleCallback === 'function'
    ? (run) => requestIdleCallback(run, { timeout: LONGEST_WAIT_MS })
    : (run) => run();

/** Keeps one store's saved fields as a JSON document under a fixed key. */
class SavedDocument {
  private readonly key: string;
  private readonly store: Model;
  private readonly stored = new StoredDocument();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private writing: Promise<void> = Promise.resolve();

  constructor(key: string, store: Model) {
    this.key = key;
    this.store = store;
    store.onSavedChange = () => this.writeSoon();
  }

  async restore(): Promise<void> {
    let text: string | undefined;
    try {
      text = await storage.read(this.key);
      if (text !== undefined) {
        const unreadable = this.stored.restore(this.store, text, await storage.readEntries(this.key));
        if (unreadable.length > 0) {
          await this.keepAside(JSON.stringify(unreadable));
        }
      }
    } catch (error) {
      console.error(`The saved "${this.key}" can't be read; it starts anew`, error);
      await this.keepAside(text);
    }
  }

  /** Writes what has changed at once instead of when its time has come. */
  flush(): Promise<void> {
    if (this.timer !== undefined) {
      this.write();
    }
    return this.writing;
  }

  async removeUnreadable(): Promise<void> {
    await storage.remove(this.asideKey);
  }

  close(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.store.onSavedChange = undefined;
  }

  private writeSoon(): void {
    this.timer ??= setTimeout(() => {
      // It may have been written before its time.
      whenIdle(() => this.timer !== undefined && this.write());
    }, WRITE_DELAY_MS);
  }

  private write(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    const changes = this.stored.takeChanges(this.store);
    // At once, not after the one before it: the browser's page may be about to go.
    const written = storage.writeChanges(this.key, changes).catch((error) => {
      this.stored.forget();
      console.error(`"${this.key}" can't be saved`, error);
    });
    this.writing = Promise.all([this.writing, written]).then(() => {});
  }

  private get asideKey(): string {
    return `${this.key}.unreadable`;
  }

  private async keepAside(text: string | undefined): Promise<void> {
    if (text !== undefined) {
      await storage.write(this.asideKey, text).catch(() => {});
      this.writeSoon();
    }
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

/** What could not be read may be about a user who has left. */
export async function removeUnreadable(): Promise<void> {
  await Promise.all(documents.map((document) => document.removeUnreadable()));
}

/** Lets go of the stores, as the end of the app does. */
export function closeDocuments(): void {
  for (const document of documents) {
    document.close();
  }
  documents = [];
}
