/*
 * Reads labels with their types, and attaches them to conversations and messages. The attached ids
 * are kept as comma-separated text on the conversation or archive row. Attaching first checks that
 * the caller can use the label's type; then attaching and detaching both hand changeLabels a
 * function from the old ids to the new ones.
 */
import type { Id, Label, LabelIds, LabelType } from 'core-client';
import { notFound } from '../refusal.ts';
import type { Caller } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';
import { messageIn } from './archive.ts';
import type { Conversation } from './conversations.ts';

export interface LabelTypeRow {
  id: Id;
  account_id: Id;
  owner_type: LabelType['owner_type'];
  owner_id: Id;
  category: string;
  name: string;
  color: string;
  is_visible: number;
  redirect_url: string | null;
}

export function labelTypeRecord(row: LabelTypeRow): LabelType {
  return {
    id: row.id,
    category: row.category,
    name: { default: row.name },
    color: row.color,
    visibility: { default: Boolean(row.is_visible) },
    redirect_url: row.redirect_url ?? undefined,
    owner_type: row.owner_type,
  };
}

/** The label types of the company and its integrations, and the user's own. */
export function labelTypesOf(site: Site, { id, accountId }: Caller): LabelTypeRow[] {
  // The brackets keep the account condition in force for both halves of the OR.
  return site.db.all<LabelTypeRow>(
    "SELECT * FROM label_types WHERE account_id = ? AND (owner_type <> 'user' OR owner_id = ?) ORDER BY rowid",
    accountId,
    id,
  );
}

/**
 * Searches only the types open to the caller, so another user's own type is refused just like one
 * that doesn't exist.
 */
export function labelTypeFor(site: Site, caller: Caller, typeId: Id): LabelTypeRow {
  const type = labelTypesOf(site, caller).find(({ id }) => id === typeId);
  if (!type) {
    throw notFound('label type');
  }
  return type;
}

/**
 * Refuses in two cases: the label is unknown, or its type isn't open to the caller.
 */
export function labelFor(site: Site, caller: Caller, labelId: Id): Label {
  const label = site.db.one<{ type_id: Id }>('SELECT type_id FROM labels WHERE id = ?', labelId);
  if (!label) {
    throw notFound('label');
  }
  return { id: labelId, label_type: labelTypeRecord(labelTypeFor(site, caller, label.type_id)) };
}

/**
 * Splitting an empty text gives one empty id, which the filter removes. Otherwise the first label
 * 5 would be saved as ',5'.
 */
const idsIn = (labels: LabelIds) => labels.split(',').filter(Boolean);

/** Changes the labels of a message, or without one those of the conversation. */
function changeLabels(
  site: Site,
  conversation: Conversation,
  messageId: Id | undefined,
  change: (ids: Id[]) => Id[],
): void {
  // Without any ids left this saves an empty text, which the label searches skip.
  const changed = (labels: LabelIds) => ({ labels: change(idsIn(labels)).join(',') });
  if (!messageId) {
    // The new list starts from the object passed in, which isn't changed itself. Load the
    // conversation again before another change.
    site.db.update('conversations', conversation.id, changed(conversation.labels));
    return;
  }
  const message = messageIn(site, conversation.id, messageId);
  if (!message) {
    throw notFound('message');
  }
  site.db.update('archive', message.id, changed(message.labels));
}

export function attachLabel(
  site: Site,
  caller: Caller,
  labelId: Id,
  conversation: Conversation,
  messageId?: Id,
): void {
  // Called only for its refusals; the result isn't needed.
  labelFor(site, caller, labelId);
  // The Set keeps an id from being saved twice: attaching 7 to '3,7' leaves '3,7'.
  changeLabels(site, conversation, messageId, (ids) => [...new Set([...ids, labelId])]);
}

/** Also removes the id of a label that no longer exists. */
export function detachLabel(site: Site, labelId: Id, conversation: Conversation, messageId?: Id): void {
  changeLabels(site, conversation, messageId, (ids) => ids.filter((id) => id !== labelId));
}
