/*
 * Keeps a user's notices as messages in a conversation of their own. Posting saves the notice,
 * sends it as an event and, depending on its criticality, as a push message. The saved row is
 * turned back into a notice by the same function that shapes the event, and reading one is noted
 * in its metadata.
 */
import type { Addr, ArchiveId, Notice } from 'core-client';
import { chatHosts } from 'core-client/hosts';
import { newId } from '../ids.ts';
import { notFound } from '../refusal.ts';
import type { Site } from '../site.ts';
import type { ArchiveRow } from './archive.ts';
import { noticesOf } from './conversations.ts';
import { archive, changeMetadata } from './posting.ts';
import { pushTo } from './pushes.ts';

export type NewNotice = Pick<Notice, 'subject' | 'body'> & { data?: Partial<Notice['data']> };

/** The subject is part of the notice's data, since other messages have none. */
export function noticeRecord(row: ArchiveRow): Notice {
  // Takes the subject out again, so that it isn't repeated in the data. A row without data yields
  // an undefined subject and empty data.
  const { subject, ...data } = JSON.parse(row.data ?? '{}');
  return {
    conv_id: row.conversation_id,
    id: row.message_id,
    archiveId: row.id,
    subject,
    body: row.body,
    metadata: row.metadata ? JSON.parse(row.metadata) : { read: false },
    data,
  };
}

/** Posts a message from the service itself to a user. */
export function postNotice(site: Site, recipient: Addr, { subject, body, data }: NewNotice): void {
  const conversation = noticesOf(site, recipient);
  if (!conversation) {
    throw notFound('user');
  }
  // The order matters: the caller's data replaces the defaults, and the subject comes last so that
  // data can't replace it.
  const details = {
    'notif-type': 'GENERAL',
    'notif-category': 'general',
    criticality: 'normal',
    create_time: new Date(site.now()).toISOString(),
    icon: '',
    ...data,
    subject,
  };
  const message = { id: newId(), author: chatHosts.CONVERSATION_JID, body, data: details as object };
  const row = archive(site, conversation, message);
  // Sent only to the recipient's connections, after saving, since the event carries the archive
  // id.
  site.connections.tell(site.connections.of([recipient]), 'kv:notification', {
    ...noticeRecord(row),
    stanza_id: { id: row.id },
  });
  // A notice of normal criticality, the default, reaches the user only as an event and in the
  // archive.
  if (details.criticality !== 'normal') {
    pushTo(site, recipient, { title: subject, body, data: linksOf(details) });
  }
}

const linkNames = ['android-link', 'ios-link', 'external-link'] as const;

/**
 * Leaves out missing and empty links, so a notice with just an 'ios-link' gives an object with
 * that one key.
 */
function linksOf(data: Partial<Record<(typeof linkNames)[number], string>>): Record<string, string> {
  return Object.fromEntries(linkNames.flatMap((name) => (data[name] ? [[name, data[name]]] : [])));
}

export function markNoticeRead(site: Site, reader: Addr, archiveId: ArchiveId): void {
  const notices = noticesOf(site, reader);
  if (!notices) {
    throw notFound('notice');
  }
  // Looks only in the reader's own notices, so an id from another conversation is refused. Other
  // metadata of the notice is kept.
  changeMetadata(site, notices, archiveId, { read: true });
}
