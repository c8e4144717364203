/*
 * Serves avatars and uploaded files. An avatar is found by its owner and scaled to the size in the
 * address, while a file also needs a proof and an expiry time there. Both end in one function,
 * which sends the whole content or a single range of its bytes.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';
import { fileById, isProof } from '../files/files.ts';
import { avatarOf, bitmap, type Picture, resized } from '../files/pictures.ts';
import { notFound } from '../refusal.ts';
import type { Route } from './route.ts';

/** Supports ranges, since players load a recording in parts. */
function sendContent(
  request: IncomingMessage,
  response: ServerResponse,
  { media_type, content }: Picture,
): void {
  // A header with several ranges doesn't match and gets the whole content, as does `bytes=-`.
  const range = /^bytes=(\d*)-(\d*)$/.exec(request.headers.range ?? '');
  const headers = { 'Content-Type': media_type, 'Accept-Ranges': 'bytes' };
  if (!range || (!range[1] && !range[2])) {
    response.writeHead(200, { ...headers, 'Content-Length': content.length });
    response.end(request.method === 'HEAD' ? undefined : content);
    return;
  }
  // Of 1000 bytes, `bytes=200-` gives 200 to 999, `bytes=-300` gives 700 to 999, and
  // `bytes=0-5000` is cut to 0 to 999.
  const start = range[1] ? Number(range[1]) : Math.max(0, content.length - Number(range[2]));
  const end = range[1] && range[2] ? Math.min(Number(range[2]), content.length - 1) : content.length - 1;
  // Happens when the range starts behind the content, for example at 1000 of 1000 bytes, or when
  // the content is empty.
  if (start > end) {
    response.writeHead(416, { 'Content-Range': `bytes */${content.length}` }).end();
    return;
  }
  response.writeHead(206, {
    ...headers,
    'Content-Length': end - start + 1,
    'Content-Range': `bytes ${start}-${end}/${content.length}`,
  });
  response.end(request.method === 'HEAD' ? undefined : content.subarray(start, end + 1));
}

export const pictures: Route[] = [
  {
    method: 'GET',
    path: /^\/pictures\/(?:users|customers)\/([^/]+)\/([1-9]\d{0,2}x[1-9]\d{0,2})$/,
    async answer({ service, request, response, parts: [ownerId = '', size = ''] }) {
      const picture = avatarOf(service.site, ownerId);
      if (!picture) {
        throw notFound('picture');
      }
      // The address stays the same when the avatar changes, so browsers have to ask again before
      // they reuse it.
      response.setHeader('Cache-Control', 'no-cache');
      sendContent(request, response, await resized(picture, size));
    },
  },
  {
    method: 'GET',
    path: /^\/files\/([^/]+)\/([^/]+)\/(\d+)\/(original|[1-9]\d{0,2}x[1-9]\d{0,2})\/[^/]*$/,
    async answer({ service, request, response, parts: [id = '', proof = '', expires = '', rendition = ''] }) {
      // A wrong proof and an unknown file lead to the same answer.
      const file = isProof(service.site, id, proof, Number(expires)) && fileById(service.site, id);
      if (!file) {
        throw notFound('file');
      }
      // Security: other uploads are only offered as a download, and never shown as a page of this site. A type with
      // commas is refused as well, since browsers use the last of several.
      const isShown = file.width || /^(audio|video)\/[^,]+$/.test(file.media_type);
      if (!isShown) {
        response.setHeader('Content-Disposition', 'attachment');
      }
      response.setHeader('Cache-Control', 'private, max-age=86400');
      const isPreview = file.width && rendition !== 'original';
      // Previews are scaled and original images go through `bitmap`. A file without a width is
      // sent as it is, whatever rendition is asked for.
      const content = isPreview ? await resized(file, rendition) : file.width ? await bitmap(file) : file;
      sendContent(request, response, content);
    },
  },
];
