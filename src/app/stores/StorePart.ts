import { StoreAwareModel } from './StoreAwareModel';

/** Does one thing for the store that has made it, and sees of that store only the members named. */
export abstract class StorePart<Store, Member extends keyof Store> extends StoreAwareModel {
  protected readonly store: Pick<Store, Member>;

  constructor(store: Pick<Store, Member>) {
    super();
    this.store = store;
  }

  /** Forgets the user, as the store does right after. Without anything to forget it is empty. */
  abstract resetState(): void;
}
