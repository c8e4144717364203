import { backgroundTask } from '../../platform/lifecycle/backgroundTask';
import { Model, observed } from '../state/model';

/** The next request may follow a response at once, such as the message with a file that was just uploaded. */
const LINGER_MS = 500;

/** What the user has sent or begun, and the service has yet to take: the app finishes it also when the user leaves. */
class OutgoingWork extends Model {
  @observed private accessor amount = 0;

  get isUnderWay(): boolean {
    return this.amount > 0;
  }

  begin(): void {
    this.amount += 1;
    // Not only in the background: the system may suspend the app before it could ask for more time.
    this.goOn();
  }

  /** The system's time may have run out when the user was away before. */
  goOn(): void {
    if (this.isUnderWay) {
      backgroundTask.begin();
    }
  }

  end(linger = LINGER_MS): void {
    setTimeout(() => {
      this.amount = Math.max(this.amount - 1, 0);
      if (!this.isUnderWay) {
        backgroundTask.end();
      }
    }, linger);
  }

  /** The app ends. */
  reset(): void {
    this.amount = 0;
    backgroundTask.end();
  }

  async during<Result>(work: () => Promise<Result>, linger?: number): Promise<Result> {
    this.begin();
    try {
      return await work();
    } finally {
      this.end(linger);
    }
  }
}

export const outgoingWork = new OutgoingWork();
