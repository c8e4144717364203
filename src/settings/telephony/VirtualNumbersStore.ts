import type { Id } from 'core-client';
import { readRecords } from '../../app/records/readRecords';
import { observed } from '../../app/state/model';
import { Store } from '../../app/stores/Store';
import { VirtualNumber } from '../../people/phones/VirtualNumber';

type Query = { mode: 'user'; id: Id } | { mode: 'account' };

/** The numbers that the service provides: the user's own stand in the user's store, those of the account here. */
export class VirtualNumbersStore extends Store {
  @observed accessor boughtForAnAccountVirtualNumbers: readonly VirtualNumber[] = [];

  get cliSupportedBoughtForAnAccountVirtualNumbers(): VirtualNumber[] {
    return this.boughtForAnAccountVirtualNumbers.filter((number) => number.isCliSupported);
  }

  resetState(): void {
    this.boughtForAnAccountVirtualNumbers = [];
  }

  /** Loads the signed-in user's own numbers. */
  async getVirtualNumbers(id: Id): Promise<void> {
    this.stores.userStore.virtualNumbers = await this.load({ mode: 'user', id });
  }

  async fetchVirtualNumbers(): Promise<void> {
    this.boughtForAnAccountVirtualNumbers = await this.load({ mode: 'account' });
  }

  private async load(query: Query): Promise<VirtualNumber[]> {
    const numbers = await this.stores.userStore.ask(({ VirtualNumbers }) =>
      VirtualNumbers.getVirtualNumbers(query),
    );
    // Without numbers, the service sends a text.
    return Array.isArray(numbers) ? readRecords(numbers, VirtualNumber.deserialize) : [];
  }
}
