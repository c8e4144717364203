/*
 * Serves file links, message translation, notification settings, conversation segments and the
 * search for people and groups to start a conversation with. Each handler pairs a list of argument
 * schemas with a function that gets the request and the checked arguments. A single conversation
 * id goes through conversationFor with the caller's jid before it is used, while lists of ids go
 * through settingsById, which filters instead. The notification choice is kept as a number in the
 * caller's own view of a conversation, so one person's choice doesn't touch another's.
 */
import type { Addr, Id, NotificationSettings } from 'core-client';
import * as v from 'valibot';
import { fileAddress, fileById, resolutionsOf } from '../files/files.ts';
import { matcher } from '../matching.ts';
import {
  type Conversation,
  changeView,
  conversationById,
  conversationFor,
  groupsOf,
  maySee,
  viewOf,
} from '../messaging/conversations.ts';
import { segmentsOf } from '../messaging/segments.ts';
import { isInProfile } from '../people/customers.ts';
import { type CustomerRow, teamOf } from '../people/people.ts';
import { translate } from '../places/translation.ts';
import { notFound } from '../refusal.ts';
import type { Site } from '../site.ts';
import { id, list, longText, optional, text, unused } from './arguments.ts';
import { forSession, forUser, type Handlers } from './operation.ts';

/** Conversations notify until they are muted, subtopics only once they are followed. */
function settingsOf(site: Site, viewer: Addr, conversation: Conversation): NotificationSettings {
  // The stored value has three states. Null means that no choice is stored, so the kind decides: a
  // thread gives false, a group gives true. A stored 0 or 1 wins over the kind, so a followed
  // thread with 1 gives true.
  const { push_notifications } = viewOf(site, viewer, conversation.id);
  return {
    push_notifications:
      push_notifications === null ? conversation.kind !== 'thread' : Boolean(push_notifications),
  };
}

/** Ids of conversations that the viewer doesn't have are left out. */
function settingsById(site: Site, viewer: Addr, ids: Id[]): Record<Id, NotificationSettings> {
  // An unknown id becomes an empty array, which flatMap drops.
  const conversations = ids.flatMap((one) => conversationById(site, one) ?? []);
  const own = conversations.filter((conversation) => maySee(site, viewer, conversation));
  // Keyed by id, so an id that was asked for twice appears once, and an empty list gives an empty
  // object.
  return Object.fromEntries(
    own.map((conversation) => [conversation.id, settingsOf(site, viewer, conversation)]),
  );
}

/**
 * Cuts database rows down to their id, so that the other columns read by SELECT * don't end up in
 * the answer.
 */
const justId = ({ id: found }: { id: Id }) => ({ id: found });

export const conversations: Handlers<'Conversations'> = {
  getFile: forSession(
    [v.object({ id, name: unused, conversationId: unused, csgId: unused })],
    ({ site, caller, connection }, { id: fileId }) => {
      const file = fileById(site, fileId);
      if (!file) {
        throw notFound('file');
      }
      // The conversation decides who may have a file that was sent in one, not the file's owner.
      // conversationFor is called for its check alone, and its result is dropped.
      if (file.conversation_id) {
        conversationFor(site, caller.jid, file.conversation_id);
      } else if (file.owner !== caller.jid) {
        // The same refusal as for a missing file, so the caller can't tell that somebody else's
        // file exists.
        throw notFound('file');
      }
      const { filesAddress } = connection;
      // A file without a width, or with width 0, gets no resolutions but still its address.
      return {
        url: fileAddress(site, filesAddress, file),
        resolutions: file.width ? resolutionsOf(site, filesAddress, file) : {},
      };
    },
  ),

  getMessageTranslation: forSession(
    [v.object({ source_language: text, target_language: optional(text), text: longText })],
    (_request, { source_language, target_language = 'en', text: original }) => ({
      translatedText: translate(original, source_language.toLowerCase(), target_language.toLowerCase()),
    }),
  ),

  getNotificationSettings: forSession([id, v.unknown()], ({ site, caller }, conversationId) =>
    settingsOf(site, caller.jid, conversationFor(site, caller.jid, conversationId)),
  ),

  getNotificationsSettings: forSession([list(id)], ({ site, caller }, ids) =>
    settingsById(site, caller.jid, ids),
  ),

  getSubTopicsNotificationsSettings: forSession([list(id)], ({ site, caller }, ids) =>
    settingsById(site, caller.jid, ids),
  ),

  setNotificationSettings: forSession(
    [id, v.object({ push_notifications: v.boolean() }), v.unknown()],
    ({ site, caller }, conversationId, { push_notifications }) => {
      const conversation = conversationFor(site, caller.jid, conversationId);
      // Stored as 1 or 0, which settingsOf turns back into a boolean. From then on the default for
      // the conversation's kind no longer applies to this caller.
      changeView(site, caller.jid, conversation.id, { push_notifications: Number(push_notifications) });
    },
  ),

  getConversationSegments: forSession(
    [v.object({ conversationId: id, type: v.picklist(['day', 'week', 'month']) })],
    ({ site, caller }, { conversationId, type }) =>
      segmentsOf(site, conversationFor(site, caller.jid, conversationId), type),
  ),

  getCreateConversationSearchResults: forUser([text], ({ site, caller }, words) => {
    const isFound = matcher(words);
    // A table name can't be bound as a parameter and is put into the SQL as it is, so pass only
    // literal names, as the two calls below do.
    const ofAccount = <Row>(table: string) =>
      site.db.all<Row>(`SELECT * FROM ${table} WHERE account_id = ?`, caller.accountId);
    // The four lists share one matcher but differ in scope: members, customers and customer
    // service groups come from the caller's account, group conversations from the caller's own
    // jid.
    return {
      members: teamOf(site, caller.accountId)
        .filter(
          ({ jid, first_name, last_name, email }) =>
            jid !== caller.jid && isFound(first_name, last_name, email),
        )
        .map(({ jid }) => ({ user_jid: jid })),
      participants: ofAccount<CustomerRow>('customers')
        .filter(
          ({ first_name, last_name, profile }) =>
            isFound(first_name, last_name) || isInProfile(isFound, profile),
        )
        .map(({ id: customerId, jid }) => ({ id: customerId, participantJid: jid })),
      customerServiceGroups: ofAccount<{ id: Id; name: string }>('csgs')
        .filter(({ name }) => isFound(name))
        .map(justId),
      groupConversations: groupsOf(site, caller.jid)
        .filter(({ name }) => isFound(name))
        .map(justId),
    };
  }),
};
