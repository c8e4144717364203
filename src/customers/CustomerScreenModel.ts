import { reaction } from 'mobx';
import type { Participant } from '../people/customers/Participant';
import { NavigatingScreenModel } from '../shell/navigation/NavigatingScreenModel';

/** A screen about one customer. */
export class CustomerScreenModel extends NavigatingScreenModel {
  /** The store has another one once the customer was loaded anew, or the app has started again. */
  get customer(): Participant {
    const participant = this.navigation.params.participant!;
    return this.stores.participantsStore.getParticipantById(participant.id) ?? participant;
  }

  protected override onShown(): void {
    // Another screen may load the customer anew, and that one has nothing yet of what this one shows.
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
