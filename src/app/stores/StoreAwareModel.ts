import type { StoreRegistry } from '../../start/storeRegistry';
import { Model } from '../state/model';

/**
 * The base of every store, model and screen model that reaches a store. Stores are found here when they are
 * needed and never imported, which keeps the modules of models and stores free of cycles.
 */
export abstract class StoreAwareModel extends Model {
  static stores = {} as StoreRegistry;

  protected get stores(): StoreRegistry {
    return StoreAwareModel.stores;
  }
}
