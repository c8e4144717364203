import type { Address, ChatClient, ChatEvents, Id } from 'core-client';
import { isRecord } from '../../app/state/model';
import { liveEvents } from './liveEvents';

/**
 * Stale responses: the service may read a record, tell of a change, and deliver the record only then. Or the user changes
 * something while the record is on its way. Such a record must not put back what has changed. Take `now` before you ask
 * for records, and look here when they have come.
 */
export class ChangeWatch {
  /** Counted in changes. */
  now = 0;
  private readonly changes = new Map<Id, number>();

  /** Done for you by every field that is `told` and every event that is followed here. */
  mark(id: Id): void {
    this.now += 1;
    this.changes.set(id, this.now);
  }

  hasChanged(id: Id | undefined, since: number): boolean {
    return !!id && (this.changes.get(id) ?? 0) > since;
  }

  getChanged(since: number): ReadonlySet<Id> {
    return new Set([...this.changes.keys()].filter((id) => this.hasChanged(id, since)));
  }

  /** What the service has of these now: if one has changed while the answer was on its way, it is asked again. */
  async ask<Answer>(ids: readonly Id[], load: () => Promise<Answer>): Promise<Answer> {
    const askedAt = this.now;
    const answer = await load();
    // Events that came before the answer may still wait in their batch.
    liveEvents.applyWaiting();
    return ids.some((id) => this.hasChanged(id, askedAt)) ? this.ask(ids, load) : answer;
  }

  /** Follows events that tell what has become of conversations, also of those that are not held here. */
  follow<Name extends keyof ChatEvents>(
    chat: ChatClient,
    name: Name,
    handle: (...payload: ChatEvents[Name]) => void | Promise<void>,
  ): void {
    liveEvents.follow(chat, name, (...payload) => {
      for (const id of payload.flatMap(idsIn)) {
        this.mark(id);
      }
      return handle(...payload);
    });
  }
}

/** Events name a conversation by its id, its room's address or its record. */
function idsIn(event: unknown): Id[] {
  if (Array.isArray(event)) {
    return event.flatMap(idsIn);
  }
  if (!isRecord(event)) {
    return typeof event === 'string' ? [event] : [];
  }
  const { conv_id, id, from } = event as { conv_id?: Id; id?: Id; from?: Address };
  return [conv_id ?? id ?? from?.local ?? []].flat();
}

/** The same for messages, by their ids. */
export const messageWatch = new ChangeWatch();
