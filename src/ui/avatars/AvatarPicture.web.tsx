/*
 * Shows a picture in the browser as soon as its address is known. The cache answers either with
 * the address itself or with a promise for it; until that is fulfilled nothing is drawn, and an
 * empty answer counts as a failure.
 */
import { useEffect, useState } from 'react';
import { imageCache } from '../../platform/storage/imageCache';
import type { AvatarPictureProps } from './AvatarPicture';

/** A plain `img`, since lists show hundreds of them. */
export function AvatarPicture({ source, size, onError }: AvatarPictureProps) {
  const found = source.startsWith('file://') ? imageCache.find(source.slice(7)) : source;
  const [opened, setOpened] = useState<string>();
  const address = typeof found === 'string' ? found : opened;

  // biome-ignore lint/correctness/useExhaustiveDependencies: the picture is rebuilt when its source changes
  useEffect(() => {
    // An answer that comes after the view is gone must not set its state.
    let isShown = true;
    if (typeof found !== 'string') {
      found.then((kept) => isShown && (kept ? setOpened(kept) : onError()), onError);
    }
    return () => {
      isShown = false;
    };
  }, []);

  return address ? (
    <img
      src={address}
      alt=""
      width={size}
      height={size}
      onError={onError}
      style={{ position: 'absolute', borderRadius: '50%', objectFit: 'cover' }}
    />
  ) : null;
}
