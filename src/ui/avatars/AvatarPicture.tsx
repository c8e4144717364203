import { Image } from 'react-native';
import { imageCache } from '../../platform/storage/imageCache';

export interface AvatarPictureProps {
  /** A kept file ("file://...") or an inline picture. */
  source: string;
  size: number;
  /** The picture is gone, or is none. */
  onError: () => void;
}

export function AvatarPicture({ source, size, onError }: AvatarPictureProps) {
  const uri = source.startsWith('file://') ? (imageCache.find(source.slice(7)) as string) : source;
  return (
    <Image
      source={{ uri }}
      onError={onError}
      fadeDuration={0}
      style={{ position: 'absolute', width: size, height: size, borderRadius: size / 2 }}
    />
  );
}
