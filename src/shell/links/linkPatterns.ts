import type { ArchiveId } from 'core-client';
import { Platform } from 'react-native';
import { ConversationKind } from '../../messaging/conversations/conversationKind';
import type { ConversationRedirectData } from './LinkedConversation';

export const deepLinkSchema = 'kalvora:';

/** What stands before the path in the app's own links. */
export const deepLinkPrefix = Platform.OS === 'android' ? 'kalvora://kalvora/' : 'kalvora://';

/** The paths that lead to a place in the app; the first that matches counts. */
const LINK_PATTERNS = {
  Conversation: 'messages/conversations/:id',
  CSGConversation: 'messages/csg/:jid',
  Subtopic: 'messages/conversations/:parentId/details/subconv/:id',
  InternalNote: 'messages/csg/:parentJid/details/notes/:id',
  SSO: 'sso/:token',
  OpenSSO: 'open-sso/:token',
  NotificationTellFriend: 'messages/notifications/:id/tell-a-friend',
  NotificationTryFreePremium: 'messages/notifications/:id/try-free-premium',
  Notifications: 'messages/notifications',
  PeopleTeam: 'messages/people/team',
  PeopleContacts: 'messages/people/contacts',
  People: 'messages/people',
  ConversationInvitation: 'conversation_invitation/:token',
};

export type LinkName = keyof typeof LINK_PATTERNS;

export interface MatchedLink {
  name: LinkName;
  /** By the names that the pattern gives them. */
  values: Record<string, string>;
  /** Of a message in the conversation to which it leads, as notifications name one. */
  archiveId?: ArchiveId;
}

/** Finds the place in the app to which a path leads; undefined when it leads to none. */
export function matchLink(path: string): MatchedLink | undefined {
  const [place = '', query = ''] = path.split('?');
  const segments = place.replace(/\/$/, '').split('/').map(decode);
  const [, archiveId] = /(?:^|&)message=(\w+)/.exec(query) ?? [];
  for (const [name, pattern] of Object.entries(LINK_PATTERNS)) {
    const wanted = pattern.split('/');
    const fits = (segment: string, place: number) =>
      segment.startsWith(':') ? !!segments[place] : segment === segments[place];
    if (wanted.length === segments.length && wanted.every(fits)) {
      const values = wanted.flatMap((segment, place) =>
        segment.startsWith(':') ? [[segment.slice(1), segments[place]!]] : [],
      );
      return { name: name as LinkName, values: Object.fromEntries(values), ...(archiveId && { archiveId }) };
    }
  }
  return undefined;
}

function decode(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    return segment;
  }
}

/** The conversation to which a link leads, if it leads to one. */
export function conversationOfLink(link: MatchedLink): ConversationRedirectData | undefined {
  const { id, jid, parentId, parentJid } = link.values;
  const message = link.archiveId ? { archiveId: link.archiveId } : {};
  switch (link.name) {
    case 'Conversation':
      return { type: ConversationKind.GROUP, id, ...message };
    case 'CSGConversation':
      return { type: ConversationKind.CSG, jid, ...message };
    case 'Subtopic':
      return { type: ConversationKind.SUB_CONVERSATION, id, parentConvId: parentId, ...message };
    case 'InternalNote':
      return { type: ConversationKind.INTERNAL_NOTE, id, parentConvJid: parentJid, ...message };
  }
}

/** Cuts the path out of a whole link: a web link of the service, whatever its host, or one of the app's own. */
export function pathOfLink(link: string): string | undefined {
  const [, path] = /^https?:\/\/[^/]*\/(.+)$/is.exec(link) ?? [];
  if (path !== undefined) {
    return path;
  }
  // Whoever writes a link for a letter doesn't know on which platform it will be opened.
  return /^kalvora:\/\/(?:kalvora\/)?(.+)$/is.exec(link)?.[1];
}

/** Whether a path can be a page of the web app: noise can't, nor can what would lead out of it. */
export function isWebAppPage(path: string): boolean {
  const plain = decode(path);
  return /^[\p{L}\p{N} _.~@:,;=&+/?-]{1,500}$/u.test(plain) && !/\/\/|\.\./.test(plain);
}
