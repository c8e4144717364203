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

  // Its address may come, or be told anew, while the avatar is on the screen.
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
    // The system may have removed the file. If the new one is no picture either, the letter stays.
    if (avatarId && askedAgain.current !== avatarId) {
      askedAgain.current = avatarId;
      imagesStore.reloadAvatar(avatarId);
    }
  };

  return {
    /** Missing while there is none; a picture that is no longer shown still has one. */
    source: isLost ? undefined : isInline ? src : record?.localPath,
    isShown: !isLost && (isInline || Boolean(record?.isLoaded)),
    identity,
    onError,
  };
}
