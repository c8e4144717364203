import { StoreAwareModel } from '../app/stores/StoreAwareModel';

export class GlobalSearchStore extends StoreAwareModel {}
