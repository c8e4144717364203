/*
 * Manages label types and the labels made from them. Reading goes through labelTypeFor and
 * labelFor, which get the caller along with the id. Changing or deleting a type goes through
 * ownLabelType, which also refuses types that belong to an integration. After a write the row is
 * read again, so that answers show what was stored.
 */
import type { LabelOwner } from 'core-client';
import * as v from 'valibot';
import { newId } from '../ids.ts';
import {
  type LabelTypeRow,
  labelFor,
  labelTypeFor,
  labelTypeRecord,
  labelTypesOf,
} from '../messaging/labels.ts';
import { Refusal } from '../refusal.ts';
import type { Caller } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';
import { id, name, unused } from './arguments.ts';
import { forUser, type Handlers } from './operation.ts';

/**
 * A colour needs “#” and exactly six hexadecimal digits in either case: “#A1b2C3” passes, “#abc”
 * doesn't.
 */
const labelType = v.object({
  color: v.pipe(v.string(), v.regex(/^#[0-9a-f]{6}$/i, 'This is no colour.')),
  name: v.object({ default: name }),
  owner_id: id,
  owner_type: v.picklist(['account', 'user']),
  visibility: v.object({ default: v.boolean() }),
  category: v.pipe(v.string(), v.maxLength(100)),
});

/**
 * Turns a checked request into database columns, for new and changed types alike. It leaves out id
 * and redirect_url, so an update keeps both.
 */
function columnsOf(
  caller: Caller,
  given: v.InferOutput<typeof labelType>,
): Omit<LabelTypeRow, 'id' | 'redirect_url'> {
  const { owner_type, owner_id } = given;
  // The expected owner follows from the type: for “user” it is the caller's own id, for “account”
  // the id of the caller's account. A request with any other id is refused before anything is
  // written.
  if (owner_id !== (owner_type === 'user' ? caller.id : caller.accountId)) {
    throw new Refusal('Labels belong to you or to your company.', 403);
  }
  return {
    account_id: caller.accountId,
    owner_type,
    owner_id,
    category: given.category,
    name: given.name.default,
    color: given.color,
    is_visible: Number(given.visibility.default),
  };
}

/**
 * Needed only for changing and deleting. Reading a type and creating labels of it use labelTypeFor
 * directly, so these stay possible for types of integrations.
 */
function ownLabelType(site: Site, caller: Caller, typeId: string): LabelTypeRow {
  const type = labelTypeFor(site, caller, typeId);
  if (type.owner_type === 'plugin') {
    throw new Refusal('This label belongs to an integration.', 403);
  }
  return type;
}

/**
 * The empty string stands for no filter on the owner. The visibility filter has no such value:
 * true lists only visible types, false only hidden ones.
 */
const owner = v.picklist(['', 'account', 'plugin', 'user'] satisfies (LabelOwner | '')[]);

export const labels: Handlers<'LabelService'> = {
  getLabelTypes: forUser(
    [v.object({ owner_type: owner, visibility: v.boolean() })],
    ({ site, caller }, { owner_type, visibility }) =>
      labelTypesOf(site, caller)
        .filter((type) => (!owner_type || type.owner_type === owner_type) && !!type.is_visible === visibility)
        .map(labelTypeRecord),
  ),

  getLabelTypeById: forUser([id], ({ site, caller }, typeId) =>
    labelTypeRecord(labelTypeFor(site, caller, typeId)),
  ),

  createLabelType: forUser([labelType], ({ site, caller }, given) => {
    const typeId = newId();
    site.db.insert('label_types', { id: typeId, ...columnsOf(caller, given) });
    return labelTypeRecord(labelTypeFor(site, caller, typeId));
  }),

  updateLabelType: forUser([id, labelType], ({ site, caller }, typeId, given) => {
    // Called for its refusals, which have to come before the update, as that selects the row by id
    // alone.
    ownLabelType(site, caller, typeId);
    // The owner is written again too, so an update can turn a personal type into one of the
    // account, or back.
    site.db.update('label_types', typeId, { ...columnsOf(caller, given) });
    return labelTypeRecord(labelTypeFor(site, caller, typeId));
  }),

  /** Also deletes all its labels. */
  deleteLabelType: forUser([id], ({ site, caller }, typeId) => {
    site.db.run('DELETE FROM label_types WHERE id = ?', ownLabelType(site, caller, typeId).id);
  }),

  setLabelTypeProperty: forUser(
    [id, v.picklist(['conversation_id', 'csg_conversation_id'])],
    ({ site, caller }, typeId) => {
      labelTypeFor(site, caller, typeId);
    },
  ),

  createLabel: forUser([id, unused], ({ site, caller }, typeId) => {
    const labelId = newId();
    // The type is looked up while the row is being put together, so if that throws, no label is
    // inserted.
    site.db.insert('labels', { id: labelId, type_id: labelTypeFor(site, caller, typeId).id });
    return labelFor(site, caller, labelId);
  }),

  getLabelById: forUser([id], ({ site, caller }, labelId) => labelFor(site, caller, labelId)),

  deleteLabel: forUser([id], ({ site, caller }, labelId) => {
    // The label is looked up for the caller first, because the DELETE filters by id only.
    site.db.run('DELETE FROM labels WHERE id = ?', labelFor(site, caller, labelId).id);
  }),

  getLabelsByLabelTypeId: forUser([id], ({ site, caller }, typeId) =>
    site.db.all<{ id: string }>(
      'SELECT id FROM labels WHERE type_id = ? ORDER BY rowid',
      labelTypeFor(site, caller, typeId).id,
    ),
  ),
};
