import type { Push } from './letters.ts';

export interface CarriedPush extends Push {
  /** Its notification was tapped at once. */
  isTapped?: boolean;
}

type Receiver = (push: CarriedPush) => void;

/** Stands in for the push messaging of phones, for browsers that run the app. */
export class PushCarrier {
  private readonly receivers = new Map<string, Receiver>();
  /** What was tapped while the app was closed, and so starts it. */
  private readonly waiting = new Map<string, CarriedPush>();

  bring(token: string, push: CarriedPush): void {
    const receive = this.receivers.get(token);
    if (receive) {
      receive(push);
    } else if (push.isTapped) {
      this.waiting.set(token, push);
    }
  }

  /** Yields the operation that ends the receiving. */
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
