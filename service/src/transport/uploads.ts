/*
 * Takes uploads from the app: an avatar for the caller, or a file for a conversation. Both
 * identify the caller by the session's token, then read and examine the form, and only then change
 * data, inside `act`. The addresses in the answers use the host name from the request, under which
 * the client has just reached the service.
 */
import type { IncomingMessage } from 'node:http';
import { fileRoutes } from 'core-client/files';
import { SESSION_REFUSED } from 'core-client/wire';
import { examined, fileRecord, keepFile, type Upload } from '../files/files.ts';
import { keepAvatar } from '../files/pictures.ts';
import { conversationById, conversationFor } from '../messaging/conversations.ts';
import { tellNewPicture } from '../messaging/presence.ts';
import { Refusal } from '../refusal.ts';
import type { Service } from '../service.ts';
import type { Caller } from '../sessions/sessions.ts';
import { formOf } from './body.ts';
import { type Route, sendJson } from './route.ts';

function callerOf(service: Service, request: IncomingMessage): Caller {
  // A missing header, another scheme or an empty token all end in the same refusal.
  const token = /^Bearer (.+)$/.exec(request.headers.authorization ?? '')?.[1];
  if (!token) {
    throw new Refusal('Please sign in first.', SESSION_REFUSED);
  }
  return service.caller(token);
}

/** The app encodes names, so that the form doesn't change them on any platform. */
function plainName(name: string): string {
  // A name that can't be decoded, such as `100%.txt`, stays as it is. The limit counts UTF-16
  // units: after 199 letters an emoji loses its second half, and `toWellFormed` replaces the rest
  // with U+FFFD.
  let plain = name;
  try {
    plain = decodeURIComponent(name);
  } catch {}
  // An emoji that is cut in half would be invalid in an address.
  return plain.slice(0, 200).toWellFormed();
}

async function uploadIn(request: IncomingMessage): Promise<Upload> {
  const file = (await formOf(request)).get('file');
  // `get` gives a string for a text field and null for a missing one, and both are refused here.
  if (!(file instanceof File)) {
    throw new Refusal('The form holds no file.');
  }
  return examined(
    plainName(file.name),
    file.type || 'application/octet-stream',
    new Uint8Array(await file.arrayBuffer()),
  );
}

/** The service's address for this client. */
export const addressOf = (request: IncomingMessage) => `http://${request.headers.host}`;

export const uploads: Route[] = [
  {
    method: 'POST',
    path: /^\/uploads\/picture$/,
    async answer({ service, request, response }) {
      const caller = callerOf(service, request);
      const { mediaType, content, width } = await uploadIn(request);
      // Only uploads with a width count as pictures.
      if (!width) {
        throw new Refusal('This is no picture.');
      }
      // All waiting is done by now, so the avatar is stored and announced in one synchronous step.
      service.act(() => {
        keepAvatar(service.site, caller.id, { media_type: mediaType, content });
        tellNewPicture(service.site, caller);
      });
      // Guests have their pictures under another address than users.
      const picture = (caller.isGuest ? fileRoutes.customerPicture : fileRoutes.userPicture)(
        caller.id,
        '192x192',
      );
      sendJson(response, 200, { resolutions: { '192x192': addressOf(request) + picture } });
    },
  },
  {
    method: 'POST',
    path: /^\/uploads\/conversations\/([^/]+)$/,
    async answer({ service, request, response, parts: [conversationId = ''] }) {
      const caller = callerOf(service, request);
      const upload = await uploadIn(request);
      const file = service.act(() => {
        const { site } = service;
        // Before its first message a conversation only exists in the app, with an id that the service doesn't know.
        const isNew = !conversationById(site, conversationId);
        // An existing conversation is looked up again with the caller's address, and a new one
        // leaves the file with `null` as its conversation.
        const conversation = isNew ? undefined : conversationFor(site, caller.jid, conversationId);
        return keepFile(site, caller.jid, conversation?.id ?? null, upload);
      });
      sendJson(response, 200, fileRecord(service.site, addressOf(request), file));
    },
  },
];
