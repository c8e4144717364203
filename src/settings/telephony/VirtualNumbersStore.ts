import type { Id } from 'core-client';
import { readRecords } from '../../app/records/readRecords';
import { getCoreClient } from '../../app/session/coreClient';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { VirtualNumber } from '../../people/phones/VirtualNumber';

export class VirtualNumbersStore extends StoreAwareModel {
  /** Loads the signed-in user's own numbers. */
  async getVirtualNumbers(id: Id): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    const { VirtualNumbers } = await getCoreClient();
    const numbers = await VirtualNumbers.getVirtualNumbers({ mode: 'user', id });
    userStore.throwIfOtherUser(session);
    userStore.virtualNumbers = readRecords(
      typeof numbers === 'string' ? [] : numbers,
      VirtualNumber.deserialize,
    );
  }
}
