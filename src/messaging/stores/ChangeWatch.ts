import type { Address, ChatClient, ChatEvents, Id } from 'core-client';
import { isRecord } from '../../app/state/model';
import { liveEvents } from './liveEvents';

/**
 * Stale responses: the service may read a record, tell of a change, and deliver the record only then; or the user changes
 * something while the record is on its way. Knows of what has changed since records were asked for: they must not put
 * it back.
 */
export class ChangeWatch {
  private readonly watches = new Set<Set<Id>>();

  /** Carries out what asks for records; `changed` grows meanwhile. */
  async during<Result>(ask: (changed: ReadonlySet<Id>) => Promise<Result>): Promise<Result> {
    const changed = new Set<Id>();
    this.watches.add(changed);
    try {
      return await ask(changed);
    } finally {
      this.watches.delete(changed);
    }
  }

  /** Fields that are `told` do it by themselves when they change, and events that are followed here. */
  mark(id: Id): void {
    for (const changed of this.watches) {
      changed.add(id);
    }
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
