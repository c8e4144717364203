import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import type { StoreRegistry } from '../start/storeRegistry';

/** Some of the stores, each whole or with as much of it as the test needs. */
type SomeStores = {
  [Name in keyof StoreRegistry]?: { [Member in keyof StoreRegistry[Name]]?: unknown };
};

/**
 * For tests of one model or store. What reaches for a store that the test hasn't given fails with that store's name.
 * Tests in which several stores play together start the whole app instead: `app.ts`.
 */
export function setStores(stores: SomeStores): void {
  StoreAwareModel.stores = new Proxy(stores as StoreRegistry, {
    get(given, name) {
      if (typeof name === 'string' && name.endsWith('Store') && !(name in given)) {
        throw new Error(`The test uses ${name}, but has not given it to setStores`);
      }
      return Reflect.get(given, name);
    },
  });
}
