import { StoreAwareModel } from '../app/stores/StoreAwareModel';

export class NotAuthorizedUserStore extends StoreAwareModel {}
