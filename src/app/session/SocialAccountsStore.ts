import { StoreAwareModel } from '../stores/StoreAwareModel';

export class SocialAccountsStore extends StoreAwareModel {}
