import { observed } from '../state/model';
import { StoreAwareModel } from './StoreAwareModel';

/** What has to be known before the other stores are ready. */
export class CommonStore extends StoreAwareModel {
  /** True once every saved store is restored and started; never false again. */
  @observed accessor storesInitialized = false;

  /** A notification has chosen the first screen, so the saved screens don't come back. */
  initialNotificationRouteChanged = false;
  /** The conversation that it opened, for the conversation stores to make active when they start. */
  initialRegularConversationId: string | null = null;
  initialCSGConversationJid: string | null = null;
  initialSubConversationId: string | null = null;
}
