/*
 * Stores the label types and attaches them to conversations and messages. Each use of a type
 * becomes a row in `labels`, whose id joins the type's id with that of the target, and this id is
 * then written to the target's own row. Conversations and messages must already be stored, since
 * an update that finds no row changes nothing and raises no error.
 */
import type { Id, LabelOwner } from 'core-client';
import type { Site } from '../site.ts';
import { accountId } from './seedPeople.ts';

interface LabelSeed {
  id: Id;
  name: string;
  color: string;
  owner: LabelOwner;
  /** The member who owns a private label type, or the integration that it comes from. */
  owner_id?: Id;
  redirect_url?: string;
  isHidden?: boolean;
  conversations: Id[];
  /** The messages with this label, by conversation and position. */
  messages?: [conversation: Id, place: number][];
}

const labels: LabelSeed[] = [
  {
    id: 'label-delivery',
    name: 'Delivery',
    color: '#81daff',
    owner: 'account',
    conversations: ['case-4', 'case-8', 'case-17'],
  },
  {
    id: 'label-urgent',
    name: 'Urgent',
    color: '#fd6fd4',
    owner: 'account',
    conversations: ['case-6', 'launch'],
    messages: [
      ['roastery', 1],
      ['case-4', 1],
      ['drivers', 5],
    ],
  },
  {
    id: 'label-subscription',
    name: 'Subscription',
    color: '#bdee71',
    owner: 'account',
    conversations: ['case-3', 'case-9'],
  },
  {
    id: 'label-easter',
    name: 'Easter campaign',
    color: '#faf374',
    owner: 'account',
    isHidden: true,
    conversations: [],
  },
  {
    id: 'label-call-back',
    name: 'Call back',
    color: '#ffcb44',
    owner: 'user',
    owner_id: 'agent',
    conversations: ['case-5'],
  },
  {
    id: 'label-order',
    name: 'Order 20418',
    color: '#626477',
    owner: 'plugin',
    owner_id: 'web-shop',
    redirect_url: 'https://shop.example/orders/20418',
    conversations: ['case-4'],
  },
];

export function seedLabels(site: Site): void {
  // Without an owner of its own a type belongs to the account.
  for (const { id, name, color, owner, owner_id = accountId, ...label } of labels) {
    site.db.insert('label_types', {
      id,
      account_id: accountId,
      owner_type: owner,
      owner_id,
      category: 'general',
      name,
      color,
      is_visible: Number(!label.isHidden),
      redirect_url: label.redirect_url ?? null,
    });
    for (const conversation of label.conversations) {
      const labelId = `${id}-${conversation}`;
      site.db.insert('labels', { id: labelId, type_id: id });
      // Appends to a comma-separated list, and `ltrim` removes the comma that an empty list would
      // leave in front. `case-4` first gets `label-delivery-case-4`, then `,label-order-case-4` is
      // added. A NULL in the column would stay NULL.
      site.db.run(
        "UPDATE conversations SET labels = ltrim(labels || ',' || ?, ',') WHERE id = ?",
        labelId,
        conversation,
      );
    }
    // Places count from one, as message ids do: `['drivers', 5]` is the message `drivers-5`.
    for (const [conversation, place] of label.messages ?? []) {
      const messageId = `${conversation}-${place}`;
      const labelId = `${id}-${messageId}`;
      site.db.insert('labels', { id: labelId, type_id: id });
      // Replaces the value instead of appending, so a message can be listed under one label type
      // only.
      site.db.run(
        'UPDATE archive SET labels = ? WHERE conversation_id = ? AND message_id = ?',
        labelId,
        conversation,
        messageId,
      );
    }
  }
}
