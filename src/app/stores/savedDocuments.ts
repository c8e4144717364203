import { storage } from '../../platform/storage/storage';
import { whenIdle } from '../events/whenIdle';
import { type DocumentChanges, StoredDocument, type StoredEntry } from '../state/document';
import type { Model } from '../state/model';
import { readPatiently } from './readPatiently';

const WRITE_DELAY_MS = 200;
const LONGEST_WAIT_MS = 200;
const RETRY_DELAY_MS = 10_000;

/** Keeps one store's saved fields as a JSON document under a fixed key. */
class SavedDocument {
  readonly store: Model;
  private readonly key: string;
  private readonly stored = new StoredDocument();
  private timer: ReturnType<typeof setTimeout> | undefined;
  private retryTimer: ReturnType<typeof setTimeout> | undefined;
  private writing: Promise<void> = Promise.resolve();
  /** The store as a sign-out has left it. Until storage has taken that, it may hold something of the former user. */
  private emptied: DocumentChanges | undefined;
  /** The document could not be read: it is copied aside before anything is written over it. */
  isUnread = false;

  constructor(key: string, store: Model) {
    this.key = key;
    this.store = store;
    store.onSavedChange = () => this.writeSoon();
  }

  get isOfFormerUser(): boolean {
    return this.emptied !== undefined;
  }

  async restore(): Promise<void> {
    try {
      const document = await readPatiently(() => storage.readDocument(this.key));
      const unreadable = document ? this.stored.restore(this.store, document.head, document.entries) : [];
      if (unreadable.length > 0) {
        console.error(`Parts of the saved "${this.key}" are damaged, and begin anew`);
        await this.keepAside(unreadable);
        this.writeSoon();
      }
    } catch (error) {
      this.isUnread = true;
      console.error(`The saved "${this.key}" can't be read; it begins anew`, error);
    }
  }

  /** Writes what has changed at once instead of when its time has come. */
  flush(): Promise<void> {
    if (this.timer !== undefined || this.retryTimer !== undefined) {
      this.write();
    }
    return this.writing;
  }

  /** Writes all of it as it is now, before anything that changes later. */
  replace(): void {
    this.isUnread = false;
    this.stored.forget();
    this.emptied = this.stored.takeChanges(this.store);
    this.write();
  }

  close(): void {
    this.stopWaiting();
    this.store.onSavedChange = undefined;
  }

  private writeSoon(): void {
    this.timer ??= setTimeout(() => {
      // Saving can wait until what has come in is drawn. Unless a flush was faster.
      whenIdle(() => this.timer !== undefined && this.write(), { timeout: LONGEST_WAIT_MS });
    }, WRITE_DELAY_MS);
  }

  private stopWaiting(): void {
    clearTimeout(this.timer);
    clearTimeout(this.retryTimer);
    this.timer = undefined;
    this.retryTimer = undefined;
  }

  private write(): void {
    this.stopWaiting();
    // Not queued behind the write before: the browser may be closing the page.
    const written = this.isUnread ? this.writeInPlaceOfUnread() : this.writeChanges();
    const saved = written.catch((error) => {
      this.stored.forget();
      console.error(`"${this.key}" can't be saved`, error);
      if (this.store.onSavedChange) {
        // Retry: there may be no later change that would write it.
        this.retryTimer ??= setTimeout(() => this.write(), RETRY_DELAY_MS);
      }
    });
    this.writing = Promise.all([this.writing, saved]).then(() => {});
  }

  private async writeChanges(): Promise<void> {
    if (this.emptied) {
      await storage.writeChanges(this.key, this.emptied);
      await storage.remove(`${this.key}.unreadable`);
      this.emptied = undefined;
      // With what has changed since.
      this.store.onSavedChange?.();
      return;
    }
    if (documents.some(({ isOfFormerUser }) => isOfFormerUser)) {
      // Else the next start would take what is left of the one user for the other's.
      await formerUserForgotten();
    }
    await storage.writeChanges(this.key, this.stored.takeChanges(this.store));
  }

  private async writeInPlaceOfUnread(): Promise<void> {
    const document = await storage.readDocument(this.key);
    await this.keepAside(
      document ? [{ name: 'head', place: 0, text: document.head }, ...document.entries] : [],
    );
    await this.writeChanges();
  }

  /** Adds to what was kept before. */
  private async keepAside(parts: readonly StoredEntry[]): Promise<void> {
    const time = Date.now();
    const entries = parts.map(({ name, text }) => ({ name: `${time} ${name}`, place: time, text }));
    this.isUnread = true;
    await storage.writeChanges(`${this.key}.unreadable`, {
      replacesAll: false,
      head: '',
      entries,
      removed: [],
    });
    this.isUnread = false;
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

/**
 * Leaves nothing in storage that the stores have forgotten, not even what could not be read, except of the store that
 * waits for its user. Retries what fails.
 */
export function forgetFormerUser(waiting?: Model): void {
  for (const document of documents) {
    if (document.store !== waiting || !document.isUnread) {
      document.replace();
    }
  }
}

/** Fails as long as storage holds something of a former user. */
export async function formerUserForgotten(): Promise<void> {
  const left = documents.filter(({ isOfFormerUser }) => isOfFormerUser);
  await Promise.all(left.map((document) => document.flush()));
  if (left.some(({ isOfFormerUser }) => isOfFormerUser)) {
    throw new Error('What a former user has left is still saved');
  }
}

/** Lets go of the stores, as the end of the app does. */
export function closeDocuments(): void {
  for (const document of documents) {
    document.close();
  }
  documents = [];
}
