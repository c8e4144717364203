import type { ShortPerson } from 'core-client';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

const AVATAR_SIZE = '192x192';

/** The service has no address for the pictures of people it tells little of: it sends one with the record. */
export function showShortAvatar({ jid, avatar }: ShortPerson): void {
  const { imagesStore } = StoreAwareModel.stores;
  const url = avatar?.[AVATAR_SIZE];
  if (imagesStore.getAvatar(jid).url) {
    imagesStore.expireAvatar(jid);
  } else if (url) {
    imagesStore.makeCustomAvatar(url, jid);
  }
}
