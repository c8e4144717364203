import type { Push } from './letters.ts';

export interface CarriedPush extends Push {
  /** The notification was tapped at once. */
  isTapped?: boolean;
}

type Receiver = (push: CarriedPush) => void;

/** Replaces phones' push messaging for browsers that run the app. */
export class PushCarrier {
  private readonly receivers = new Map<string, Receiver>();
  /** Pushes that were tapped while the app was closed, and so start it. */
  private readonly waiting = new Map<string, CarriedPush>();

  bring(token: string, push: CarriedPush): void {
    const receive = this.receivers.get(token);
    if (receive) {
      receive(push);
    } else if (push.isTapped) {
      this.waiting.set(token, push);
    }
  }

  /** Yields the function that unsubscribes. */
  receive(token: string, receiver: Receiver): () => void {
    this.receivers.set(token, receiver);
    const push = this.waiting.get(token);
    this.waiting.delete(token);
    if (push) {
      receiver(push);
    }
    return () => {
      if (this.receivers.get(token) === receiver) {
        this.receivers.delete(token);
      }
    };
  }
}
