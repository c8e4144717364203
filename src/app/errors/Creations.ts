import { StoreAwareModel } from '../stores/StoreAwareModel';
import { isUnanswered } from './apiErrors';

/**
 * Makes things of one kind at the service. Duplicate: when only the answer was lost, the thing is there all the same, so
 * the next attempt looks for it first.
 */
export class Creations<Found> {
  /** How to find what the first attempt without an answer may have made. */
  private lost: { find: () => Promise<Found>; session: string } | undefined;

  /** `make` gets what `find` has found, if an attempt before has had no answer. */
  async make<Made>(find: () => Promise<Found>, make: (found?: Found) => Promise<Made>): Promise<Made> {
    const session = StoreAwareModel.stores.userStore.uniqueLocalId;
    const lost = this.lost?.session === session ? this.lost : undefined;
    const found = await lost?.find();
    const attempt = lost ?? { find, session };
    this.lost = attempt;
    try {
      const made = await make(found);
      this.lost = undefined;
      return made;
    } catch (error) {
      // Race: meanwhile another one may have been made, and have forgotten this.
      this.lost = isUnanswered(error) ? attempt : lost;
      throw error;
    }
  }
}
