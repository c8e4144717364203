import type { Id } from 'core-client';

/** Knows of which conversations an event has told while records were on their way: that is newer than the records. */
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

  mark(id: Id): void {
    for (const changed of this.watches) {
      changed.add(id);
    }
  }
}
