import type { Addr, FileRecord, Id, Reference, Resolutions } from 'core-client';
import sharp from 'sharp';
import { newId } from '../ids.ts';
import { isSignature, signature } from '../sessions/tokens.ts';
import type { Site } from '../site.ts';

export interface StoredFile {
  id: Id;
  owner: Addr;
  conversation_id: Id | null;
  name: string;
  media_type: string;
  size: number;
  width: number | null;
  height: number | null;
  content: Uint8Array;
}

export interface Upload {
  name: string;
  mediaType: string;
  content: Uint8Array;
  /** Of a picture. */
  width?: number;
  height?: number;
}

/** The longest side of the preview in message bubbles, in pixels: phones have up to three for each point. */
const previewSide = 960;

/**
 * Finds out whether an upload is a picture that can be shown, and its size. Security: the content decides on the type,
 * since a drawing that is declared as a web page could run scripts.
 */
export async function examined(name: string, mediaType: string, content: Uint8Array): Promise<Upload> {
  try {
    const { format, autoOrient } = await sharp(content).metadata();
    await sharp(content).resize(1).toBuffer();
    const shownType = format === 'svg' ? 'image/svg+xml' : `image/${format}`;
    return { name, mediaType: shownType, content, width: autoOrient.width, height: autoOrient.height };
  } catch {
    return { name, mediaType, content };
  }
}

export function keepFile(
  site: Site,
  owner: Addr,
  conversationId: Id | null,
  upload: Upload,
  id = newId(),
): StoredFile {
  const file: StoredFile = {
    id,
    owner,
    conversation_id: conversationId,
    name: upload.name,
    media_type: upload.mediaType,
    size: upload.content.length,
    width: upload.width ?? null,
    height: upload.height ?? null,
    content: upload.content,
  };
  site.db.insert('files', { ...file });
  return file;
}

/**
 * The file of a new conversation's first message is uploaded before the conversation exists, and is assigned to it
 * here.
 */
export function bringFiles(site: Site, conversationId: Id, author: Addr, references: Reference[]): void {
  for (const { type, uri } of references) {
    if (type !== 'file') {
      continue;
    }
    site.db.run(
      'UPDATE files SET conversation_id = ? WHERE id = ? AND owner = ? AND conversation_id IS NULL',
      conversationId,
      String(JSON.parse(uri).id),
      author,
    );
  }
}

/** For a message of that conversation that goes to another one as well. The copies wait for it. */
export function copyFiles(site: Site, conversationId: Id, owner: Addr, references: Reference[]): Reference[] {
  return references.map((reference) => {
    const data = reference.type === 'file' && JSON.parse(reference.uri);
    const file = data && fileById(site, String(data.id));
    // Security: a message can name any file.
    if (!file || file.conversation_id !== conversationId) {
      return reference;
    }
    const id = newId();
    site.db.insert('files', { ...file, id, owner, conversation_id: null });
    return { ...reference, uri: JSON.stringify({ ...data, id }) };
  });
}

export function fileById(site: Site, id: Id): StoredFile | undefined {
  return site.db.one<StoredFile>('SELECT * FROM files WHERE id = ?', id);
}

const resolutionOf = ({ width, height }: StoredFile) => (width && height ? `${width}x${height}` : '');

function previewOf({ width, height }: StoredFile): string | undefined {
  if (!width || !height) {
    return undefined;
  }
  const scale = Math.min(1, previewSide / Math.max(width, height));
  return [width, height].map((side) => Math.max(1, Math.round(side * scale))).join('x');
}

/**
 * Signed addresses, since players and image views load files without a session. `expires`: milliseconds since 1970; 0 =
 * never.
 */
function addressOf(
  site: Site,
  filesAddress: string,
  file: StoredFile,
  rendition: string,
  expires = 0,
): string {
  const proof = signature(site.key, `${file.id} ${expires}`);
  return `${filesAddress}/files/${file.id}/${proof}/${expires}/${rendition}/${encodeURIComponent(file.name)}`;
}

export function isProof(site: Site, id: Id, proof: string, expires: number): boolean {
  return isSignature(site.key, `${id} ${expires}`, proof) && (expires === 0 || expires > site.now());
}

export function fileAddress(site: Site, filesAddress: string, file: StoredFile, expires?: number): string {
  return addressOf(site, filesAddress, file, 'original', expires);
}

/** Of the files that a message brings into a conversation. */
export function addressesOfFiles(
  site: Site,
  filesAddress: string,
  conversationId: Id,
  references: readonly Reference[],
): string[] {
  return references.flatMap(({ type, uri }) => {
    const file = type === 'file' && fileById(site, String(JSON.parse(uri).id));
    return file && file.conversation_id === conversationId ? fileAddress(site, filesAddress, file) : [];
  });
}

export function resolutionsOf(site: Site, filesAddress: string, file: StoredFile): Resolutions {
  const preview = previewOf(file);
  return {
    ...(preview && { [preview]: addressOf(site, filesAddress, file, preview) }),
    original: fileAddress(site, filesAddress, file),
  };
}

const sizes = new Intl.NumberFormat('en', {
  notation: 'compact',
  style: 'unit',
  unit: 'byte',
  unitDisplay: 'narrow',
});

export const shownSize = (bytes: number): string => sizes.format(bytes);

export function fileRecord(site: Site, filesAddress: string, file: StoredFile): FileRecord {
  return {
    id: file.id,
    type: file.width ? 'IMAGE' : 'FILE',
    name: file.name,
    size: shownSize(file.size),
    extension: /\.([^.]+)$/.exec(file.name)?.[1] ?? '',
    resolutions: resolutionsOf(site, filesAddress, file),
    original_resolution: resolutionOf(file),
    url: fileAddress(site, filesAddress, file),
  };
}
