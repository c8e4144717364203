import type { Addr, Hit, Id, MessageData } from 'core-client';
import { matcher } from '../matching.ts';
import type { Site } from '../site.ts';
import type { ArchiveRow } from './archive.ts';
import { type Conversation, conversationById, maySee } from './conversations.ts';
import { fileNamesIn, hitOf } from './hits.ts';

/** The index consists of trigrams. */
const shortestIndexed = 3;
/** More words wouldn't make the search more precise. */
const mostWords = 20;
/** Nobody looks through more results. */
const mostHits = 100;
const pageSize = 200;

/** Subtopics start with a copy of the message that they are about, which isn't a result. */
const isCopy = ({ data }: ArchiveRow) => !!data && !!(JSON.parse(data) as MessageData).parent_message_from;

/** The first messages that the viewer is allowed to read. */
export function hitsAmong(site: Site, viewer: Addr, rows: Iterable<ArchiveRow>): Hit[] {
  const open = new Map<Id, Conversation | undefined>();
  const hits: Hit[] = [];
  for (const row of rows) {
    const id = row.conversation_id;
    if (!open.has(id)) {
      const conversation = conversationById(site, id)!;
      const isOpen = conversation.kind !== 'notices' && maySee(site, viewer, conversation);
      open.set(id, isOpen ? conversation : undefined);
    }
    const conversation = open.get(id);
    if (conversation && !isCopy(row)) {
      hits.push(hitOf(site, conversation, row));
    }
    if (hits.length === mostHits) {
      break;
    }
  }
  return hits;
}

/**
 * Messages with all the words in their text, or in the names of their files. The newest come first, page by page, since
 * the first page is usually enough.
 */
export function* messagesWith(site: Site, text: string, place: 'body' | 'files'): Iterable<ArchiveRow> {
  const words = [...new Set(text.split(/[\s\p{Cc}]+/u).filter(Boolean))].slice(0, mostWords);
  if (!words.length) {
    return;
  }
  const isIndexed = (word: string) => [...word].length >= shortestIndexed;
  const query = words.filter(isIndexed).map((word) => `"${word.replaceAll('"', '""')}"`);
  const tests = words.filter((word) => !isIndexed(word)).map(matcher);
  const hasAll = (row: ArchiveRow) => {
    const names = tests.length ? fileNamesIn(JSON.parse(row.message_references)) : [];
    const seen = place === 'files' ? names : names.length ? [] : [row.body];
    return tests.every((isIn) => isIn(...seen));
  };
  for (let end = Number.MAX_SAFE_INTEGER; ; ) {
    const page = site.db.all<ArchiveRow & { number: number }>(
      query.length
        ? `SELECT archive.rowid AS number, archive.* FROM archive_texts AS texts JOIN archive ON archive.rowid = texts.rowid
           WHERE archive_texts MATCH ?3 AND texts.rowid < ?1 ORDER BY texts.rowid DESC LIMIT ?2`
        : "SELECT rowid AS number, * FROM archive WHERE kind = 'message' AND rowid < ?1 ORDER BY rowid DESC LIMIT ?2",
      ...[end, pageSize, ...(query.length ? [`${place} : (${query.join(' AND ')})`] : [])],
    );
    yield* page.filter(hasAll);
    if (page.length < pageSize) {
      return;
    }
    end = page.at(-1)!.number;
  }
}
