import { reaction } from 'mobx';
import type { Participant } from '../people/customers/Participant';
import { NavigatingScreenModel } from '../shell/navigation/NavigatingScreenModel';

/** A screen about one customer. */
export class CustomerScreenModel extends NavigatingScreenModel<'participant'> {
  get customer(): Participant {
    return this.navigation.original('participant');
  }

  protected override onShown(): void {
    // Another screen may reload the customer. The new object lacks what this screen has loaded.
    this.untilGone(
      reaction(
        () => this.customer,
        () => this.load(),
        { fireImmediately: true },
      ),
    );
  }

  /** Loads what the screen shows of the customer. */
  protected load(): void {}
}
