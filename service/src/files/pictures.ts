import type { Id } from 'core-client';
import sharp from 'sharp';
import type { Site } from '../site.ts';

export interface Picture {
  media_type: string;
  content: Uint8Array;
}

/** Drawings are converted to bitmaps, since phones can't show SVG. */
const shownAs = (mediaType: string) => (mediaType === 'image/jpeg' ? 'jpeg' : 'png');

/** `size`: "WIDTHxHEIGHT"; a picture with other proportions is cropped. */
export async function resized({ media_type, content }: Picture, size: string): Promise<Picture> {
  const [width, height] = size.split('x').map(Number);
  const format = shownAs(media_type);
  const picture = await sharp(content)
    .autoOrient()
    .resize(width, height, { fit: 'cover' })
    .toFormat(format)
    .toBuffer();
  return { media_type: `image/${format}`, content: picture };
}

export async function bitmap(picture: Picture): Promise<Picture> {
  if (picture.media_type !== 'image/svg+xml') {
    return picture;
  }
  return { media_type: 'image/png', content: await sharp(picture.content).png().toBuffer() };
}

/** `ownerId`: a user or customer. */
export function keepAvatar(site: Site, ownerId: Id, picture: Picture): void {
  site.db.save('avatars', ['owner_id'], { owner_id: ownerId, ...picture });
}

export function avatarOf(site: Site, ownerId: Id): Picture | undefined {
  return site.db.one<Picture>('SELECT media_type, content FROM avatars WHERE owner_id = ?', ownerId);
}
