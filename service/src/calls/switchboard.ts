import { act } from '../act.ts';
import type { Site } from '../site.ts';
import type { Call } from './call.ts';

/** The calls of this moment. They end with the service: nobody could hear anybody without it. */
export class Switchboard {
  readonly calls = new Set<Call>();
  readonly #site: () => Site;
  readonly #timers = new Set<ReturnType<typeof setTimeout>>();

  constructor(site: () => Site) {
    this.#site = site;
  }

  /** Yields the operation that calls it off. */
  later(milliseconds: number, work: () => void): () => void {
    const timer = setTimeout(() => {
      this.#timers.delete(timer);
      act(this.#site(), work);
    }, milliseconds);
    this.#timers.add(timer);
    return () => {
      clearTimeout(timer);
      this.#timers.delete(timer);
    };
  }

  close(): void {
    for (const call of this.calls) call.end();
    for (const timer of this.#timers) clearTimeout(timer);
    this.#timers.clear();
  }
}
