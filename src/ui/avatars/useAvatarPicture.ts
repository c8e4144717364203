import { useEffect, useRef, useState } from 'react';
import { PHONE_AVATAR_SRC } from '../../app/appConstants';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { AVATAR_LOAD_STATES } from './CachedAvatar';

/**
 * The picture behind an avatar id, which is downloaded where that is due, or an inline one ("data:...").
 * `PHONE_AVATAR_SRC` has none.
 */
export function useAvatarPicture(src?: string | null) {
  const { imagesStore } = StoreAwareModel.stores;
  const isInline = Boolean(src?.startsWith('data'));
  const avatarId = isInline || src === PHONE_AVATAR_SRC ? undefined : src;
  const record = avatarId ? imagesStore.getAvatar(avatarId) : undefined;

  // The address may be set or renewed while the avatar is on screen.
  const isDue = Boolean(record?.url) && (record?.isStale || record?.state === AVATAR_LOAD_STATES.NOT_LOADED);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what has become due is asked for again
  useEffect(() => {
    if (avatarId) {
      imagesStore.resolveAvatar(avatarId);
    }
  }, [avatarId, isDue, imagesStore]);

  const identity = isInline ? src : record?.key;
  const [lost, setLost] = useState<string | null>();
  const isLost = identity !== undefined && lost === identity;
  const askedAgain = useRef<string>(undefined);
  const onError = () => {
    setLost(identity);
    // Retry, once: the system may have removed the file. Fallback: if the new file isn't a picture either, the letter
    // stays.
    if (avatarId && askedAgain.current !== avatarId) {
      askedAgain.current = avatarId;
      imagesStore.reloadAvatar(avatarId);
    }
  };

  return {
    /** Undefined while there is none. The old picture of a stale avatar is shown until the new one is there. */
    source: isLost ? undefined : isInline ? src : record?.localPath,
    isShown: !isLost && (isInline || Boolean(record?.isLoaded)),
    identity,
    onError,
  };
}
