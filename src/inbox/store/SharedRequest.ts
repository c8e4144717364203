/**
 * Whoever asks at the same time shares one answer. Nobody gets one that was asked for earlier, and may be stale: who
 * comes while a request is on its way waits for the next one, together with all others who do.
 */
export class SharedRequest<Answer> {
  private readonly request: () => Promise<Answer>;
  private running: Promise<unknown> = Promise.resolve();
  private next: Promise<Answer> | undefined;

  constructor(request: () => Promise<Answer>) {
    this.request = request;
  }

  ask(): Promise<Answer> {
    this.next ??= this.running.then(() => {
      this.next = undefined;
      const answer = this.request();
      this.running = answer.catch(() => {});
      return answer;
    });
    return this.next;
  }
}
