import { StoreAwareModel } from '../stores/StoreAwareModel';

export class DatesStore extends StoreAwareModel {}
