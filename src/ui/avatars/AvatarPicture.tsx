import { Image } from 'react-native';
import { imageCache } from '../../platform/storage/imageCache';

export interface AvatarPictureProps {
  /** A downloaded file ("file://...") or an inline picture. */
  source: string;
  size: number;
  /** The file is gone, or isn't a picture. */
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
