import type { Id } from 'core-client';
import { act } from '../act.ts';
import type { Site } from '../site.ts';
import type { Call, Route } from './call.ts';
import type { Conference } from './conference.ts';
import type { Habit } from './phone.ts';
import { openStudio, type Studio } from './studio.ts';

/** The current calls. They are not saved, since they end with the service. */
export class Switchboard {
  readonly calls = new Set<Call>();
  /** Phones that don't simply answer, or a user's own phones that are switched on. */
  readonly phones = new Map<string, Habit>([
    ['+46701740697', 'busy'],
    ['+46701740698', 'silent'],
  ]);
  /** By the id of the group's conversation. */
  readonly conferences = new Map<Id, Conference>();
  /** Call-through calls that wait for their caller's phone to dial in, by its number. */
  readonly callThrus = new Map<string, { userId: Id; route: Route; until: number }>();
  private readonly site: () => Site;
  private isClosed = false;
  private readonly timers = new Set<ReturnType<typeof setTimeout>>();

  constructor(site: () => Site) {
    this.site = site;
  }

  /** Yields a function that cancels it. */
  later(milliseconds: number, work: () => void): () => void {
    if (this.isClosed) {
      return () => {};
    }
    const timer = setTimeout(() => {
      this.timers.delete(timer);
      this.happen(work);
    }, milliseconds);
    this.timers.add(timer);
    return () => {
      clearTimeout(timer);
      this.timers.delete(timer);
    };
  }

  /** Runs `work` as soon as the studio is loaded. */
  inStudio(work: (studio: Studio) => void): void {
    openStudio().then(
      (studio) => this.happen(() => work(studio)),
      (error) => console.error('The service can’t play any sound', error),
    );
  }

  /** For work without a request: a failure is only logged, and must not end the service. */
  happen(work: () => void): void {
    if (this.isClosed) {
      return;
    }
    try {
      act(this.site(), work);
    } catch (error) {
      console.error('Something has gone wrong with a call', error);
    }
  }

  endCalls(): void {
    for (const call of this.calls) {
      call.end();
    }
    for (const timer of this.timers) {
      clearTimeout(timer);
    }
    this.timers.clear();
  }

  close(): void {
    this.endCalls();
    this.isClosed = true;
  }
}
