/**
 * Keeps handlers by event name and calls them synchronously, in the order in which they were
 * added. A handler can belong to a group, and releasing the group removes its handlers from all
 * events at once. Handlers without a group are not touched by that.
 */
type Handler = (...payload: never[]) => void;

interface Subscription {
  group?: string;
  handler: Handler;
}

/** `Events` maps each event's name to what its handlers get. */
export class Emitter<Events extends { [Name in keyof Events]: unknown[] }> {
  private subscriptions = new Map<keyof Events, Subscription[]>();

  on<Name extends keyof Events>(event: Name, handler: (...payload: Events[Name]) => void): void;
  on<Name extends keyof Events>(
    event: Name,
    group: string,
    handler: (...payload: Events[Name]) => void,
  ): void;
  /**
   * Read from the end, since the handler comes last in both forms; without a group the second
   * `pop` gives undefined.
   */
  on(event: keyof Events, ...groupAndHandler: unknown[]): void {
    const handler = groupAndHandler.pop() as Handler;
    const group = groupAndHandler.pop() as string | undefined;
    // A new array, so an `emit` already under way keeps to its old list.
    this.subscriptions.set(event, [...(this.subscriptions.get(event) ?? []), { group, handler }]);
  }

  emit<Name extends keyof Events>(event: Name, ...payload: Events[Name]): void {
    for (const { handler } of this.subscriptions.get(event) ?? []) {
      try {
        handler(...(payload as unknown as never[]));
      } catch (error) {
        // A handler that fails must not affect the others.
        console.error(`A handler of "${String(event)}" failed`, error);
      }
    }
  }

  releaseGroup(group: string): void {
    for (const [event, subscriptions] of this.subscriptions) {
      this.subscriptions.set(
        event,
        subscriptions.filter((subscription) => subscription.group !== group),
      );
    }
  }
}
