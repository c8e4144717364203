/*
 * Lets the seeding describe conversations one after another, although their events overlap in
 * time. `begin` and `tell` only queue closures; `end` sorts them by time and runs them, which
 * creates the conversations and fills the archive rows in chronological order. The rows are then
 * inserted together. Call `end` once, after everything else.
 */
import type { Id, Occupant } from 'core-client';
import type { ArchiveRow } from '../messaging/archive.ts';
import { addConversation, type Conversation } from '../messaging/conversations.ts';
import { archiveLine, type NewMessage } from '../messaging/posting.ts';
import type { Site } from '../site.ts';

export interface StoryLine extends Omit<NewMessage, 'id'> {
  /** Milliseconds since 1970. */
  at: number;
}

type NewConversation = Parameters<typeof addConversation>[1] & { id: Id };

const minute = 60_000;

/**
 * The first match wins, so the order matters for a text that fits several patterns. Text that
 * matches none counts as not foreign.
 */
const signs: [language: string, sign: RegExp][] = [
  ['ar', /\p{Script=Arabic}/u],
  ['he', /\p{Script=Hebrew}/u],
  ['es', /[¡¿]|nuestro/],
  ['fr', /\b(est-ce|merci|une cliente|la facture|je prends|bonjour)\b/i],
  ['sv', /\b(har ni|tack)\b/i],
  ['nb', /\b(selvfølgelig|fakturaen)\b/i],
];

/** Recognises the few foreign sentences of the sample data. */
const foreignLanguageOf = (text: string) => signs.find(([, sign]) => sign.test(text))?.[0];

/** Collects the events of all conversations, and then saves them in the order of time. */
export class Story {
  private readonly site: Site;
  private readonly events: { at: number; happen: () => void }[] = [];
  private readonly archive: ArchiveRow[] = [];

  constructor(site: Site) {
    this.site = site;
  }

  /**
   * `then` runs during `end`, straight after the conversation was created, and so before any later
   * event.
   */
  begin(
    at: number,
    conversation: NewConversation,
    members: Occupant[],
    then?: (begun: Conversation) => void,
  ): void {
    this.events.push({
      at,
      happen: () => {
        const begun = addConversation(this.site, conversation, members, at);
        then?.(begun);
      },
    });
  }

  /**
   * Message ids count from 1 within each call, as in 'round-1', so all lines of a conversation
   * belong in a single call.
   */
  tell(conversationId: Id, lines: StoryLine[]): void {
    lines.forEach((line, index) => {
      const { at, ...message } = line;
      this.events.push({
        at,
        happen: () => {
          const language = foreignLanguageOf(message.body);
          const metadata = language
            ? { ...message.metadata, detections: [{ language, confidence: 0.97 }] }
            : message.metadata;
          const id = `${conversationId}-${index + 1}`;
          this.archive.push(archiveLine(this.site, conversationId, { ...message, metadata, id }, at));
        },
      });
    });
  }

  end(): void {
    // The sort is stable: of two events with the same time, the one queued first happens first.
    for (const { happen } of this.events.sort((one, other) => one.at - other.at)) {
      happen();
    }
    const { db } = this.site;
    db.insertAll('archive', this.archive);
    // Points each conversation at its highest archive id. Conversations without messages keep
    // their value.
    db.run(`UPDATE conversations SET changed = last.id FROM
      (SELECT conversation_id, max(id) AS id FROM archive GROUP BY conversation_id) AS last
      WHERE last.conversation_id = conversations.id`);
  }
}

/** The last time is so many hours ago, and the lines are a few minutes apart. */
export function timesBefore(now: number, hoursAgo: number, gaps: number[]): number[] {
  // Filled from the end: for one hour ago and the gaps [5, 3], the times are 63 and 60 minutes
  // ago. Each gap lies before its own line, so the first one has no effect, but it still counts as
  // a line.
  const times: number[] = [];
  let at = Math.round(now - hoursAgo * 60 * minute);
  for (const gap of gaps.toReversed()) {
    times.unshift(at);
    at -= gap * minute;
  }
  return times;
}
