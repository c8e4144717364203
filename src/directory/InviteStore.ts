import { StoreAwareModel } from '../app/stores/StoreAwareModel';

export class InviteStore extends StoreAwareModel {}
