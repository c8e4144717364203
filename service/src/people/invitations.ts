import type { Addr, ArchiveId, Id, TeamInvitation } from 'core-client';
import { copyFiles } from '../files/files.ts';
import { newId } from '../ids.ts';
import { sendEmail, sendSms } from '../letters.ts';
import { customerAddress, isCustomer, localPart } from '../messaging/addresses.ts';
import { type ArchiveRow, contentOf } from '../messaging/archive.ts';
import { timeOf } from '../messaging/archiveIds.ts';
import { conversationList } from '../messaging/conversationList.ts';
import {
  type Conversation,
  chatBetween,
  conversationById,
  openChat,
  peopleIn,
} from '../messaging/conversations.ts';
import { post } from '../messaging/posting.ts';
import { setAffiliation, tellAffiliations } from '../messaging/rooms.ts';
import { notFound } from '../refusal.ts';
import { issueToken } from '../sessions/secrets.ts';
import type { Caller } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';
import { addCustomer } from './customers.ts';
import { companyName, reachedAt, sharesConversation, userAt } from './people.ts';
import { ownersOf } from './reachable.ts';
import { takeOver } from './takeOver.ts';

export interface InvitationRow {
  id: Id;
  kind: 'team' | 'conversation';
  account_id: Id;
  inviter: Addr;
  recipient: string;
  invitee: Addr | null;
  guest_id: Id | null;
  conversation_id: Id | null;
  status: 'sent' | 'accepted';
  created_at: number;
  taken_at: ArchiveId | null;
}

function sendLetter(site: Site, recipient: string, text: string): void {
  if (recipient.includes('@')) {
    sendEmail(site, recipient, text);
  } else {
    sendSms(site, recipient, text);
  }
}

function addInvitation(site: Site, inviter: Caller, invitation: Partial<InvitationRow>): Id {
  const id = newId();
  site.db.insert('invitations', {
    id,
    account_id: inviter.accountId,
    inviter: inviter.jid,
    status: 'sent',
    created_at: site.now(),
    ...invitation,
  });
  return id;
}

function sendTeamLetter(site: Site, inviter: Caller, recipient: string): void {
  const { webApp } = site.settings;
  const company = companyName(site, inviter.accountId);
  const inBrowser = webApp && `\nIn the browser: ${webApp}`;
  sendLetter(
    site,
    recipient,
    `Join the team of ${company} in Kalvora: sign up with ${recipient} at kalvora://${inBrowser}`,
  );
}

const isPending = "kind = 'team' AND status = 'sent' AND account_id = ?";

/** Anybody who signs up with this e-mail address or number becomes a member of the team. */
export function inviteToTeam(site: Site, inviter: Caller, recipient: string): void {
  const known = site.db.one(
    `SELECT 1 FROM invitations WHERE ${isPending} AND recipient = ?`,
    inviter.accountId,
    recipient,
  );
  if (!known) {
    addInvitation(site, inviter, { kind: 'team', recipient });
  }
  sendTeamLetter(site, inviter, recipient);
}

/** Invitations of people who haven't signed up yet. */
export function teamInvitations(site: Site, accountId: Id): TeamInvitation[] {
  return site.db
    .all<InvitationRow>(`SELECT * FROM invitations WHERE ${isPending} ORDER BY recipient`, accountId)
    .map(({ id, recipient }) => ({
      id,
      ...(recipient.includes('@') ? { invitee_email: recipient } : { invitee_mobile: recipient }),
    }));
}

function teamInvitation(site: Site, { accountId }: Caller, id: Id): InvitationRow {
  const invitation = site.db.one<InvitationRow>(
    `SELECT * FROM invitations WHERE ${isPending} AND id = ?`,
    accountId,
    id,
  );
  if (!invitation) {
    throw notFound('invitation');
  }
  return invitation;
}

export function withdrawTeamInvitation(site: Site, caller: Caller, id: Id): void {
  site.db.run('DELETE FROM invitations WHERE id = ?', teamInvitation(site, caller, id).id);
}

export function repeatTeamInvitation(site: Site, caller: Caller, id: Id): void {
  sendTeamLetter(site, caller, teamInvitation(site, caller, id).recipient);
}

interface Invitee {
  firstName: string;
  lastName: string;
  email?: string;
  number?: string;
}

/** Yields the chat address of the invitee. `roomId`: a group. */
export function inviteToConversation(site: Site, inviter: Caller, invitee: Invitee, roomId?: Id): Addr {
  const { email, number } = invitee;
  const values = [email, number].filter((value) => value !== undefined);
  const known = values.flatMap((value) => ownersOf(site, inviter.accountId, value));
  const jid =
    known.find((one) => !isCustomer(one)) ??
    values.flatMap((value) => usersAt(site, value))[0] ??
    (known[0] && reachedAt(site, known[0])) ??
    addCustomer(site, inviter.accountId, invitee).jid;
  const recipient = email ?? number!;
  const id = addInvitation(site, inviter, {
    kind: 'conversation',
    recipient,
    invitee: jid,
    guest_id: isCustomer(jid) ? localPart(jid) : null,
    conversation_id: roomId,
  });
  // A user is added to the group at once; the link only leads there.
  if (roomId && !isCustomer(jid)) {
    acceptInvitation(site, invitationById(site, id), jid);
  }

  const path = `conversation_invitation/${issueToken(site, 'invitation', { invitationId: id })}`;
  const { webApp } = site.settings;
  const inBrowser = webApp && `\nIn the browser: ${webApp}/${path}`;
  sendLetter(
    site,
    recipient,
    `${companyName(site, inviter.accountId)} has invited you to a conversation: kalvora://${path}${inBrowser}`,
  );
  return jid;
}

function usersAt(site: Site, value: string): Addr[] {
  return site.db
    .all<{ jid: Addr }>('SELECT jid FROM reachable_at JOIN users USING (jid) WHERE value = ?', value)
    .map(({ jid }) => jid);
}

export function invitationById(site: Site, id: Id): InvitationRow {
  const invitation = site.db.one<InvitationRow>(
    "SELECT * FROM invitations WHERE kind = 'conversation' AND id = ?",
    id,
  );
  if (!invitation) {
    throw notFound('invitation');
  }
  return invitation;
}

/** The customer as whom a user can join without their account. */
export function guestOf(site: Site, invitation: InvitationRow): Addr {
  if (invitation.guest_id) {
    return customerAddress(invitation.guest_id);
  }
  const user = userAt(site, invitation.invitee ?? '');
  const guest = addCustomer(site, invitation.account_id, {
    firstName: user?.first_name,
    lastName: user?.last_name,
    email: user?.email,
  });
  site.db.update('invitations', invitation.id, { guest_id: guest.id });
  return guest.jid;
}

/** Whether one of them was removed from the group, or has left it, since the invitation was accepted. */
function hasLeft(
  site: Site,
  { conversation_id, status }: InvitationRow,
  ...people: (Addr | null)[]
): boolean {
  const left = site.db.one(
    `SELECT 1 FROM members WHERE conversation_id = ? AND affiliation = 'none'
       AND jid IN (SELECT value FROM json_each(?))`,
    conversation_id,
    JSON.stringify(people),
  );
  return Boolean(left) && status === 'accepted';
}

/** Whether the invited person would find nothing behind the link any more. */
export function isOver(site: Site, invitation: InvitationRow): boolean {
  const { invitee } = invitation;
  const hasOthers = isCustomer(invitee!) && conversationList(site, invitee!).items.length > 0;
  return hasLeft(site, invitation, invitee) && !hasOthers;
}

/**
 * `jid`: the person who joins. With an account, they take along all that they have as a guest. Yields false if they would
 * find nothing there any more.
 */
export function acceptInvitation(site: Site, invitation: InvitationRow, jid: Addr): boolean {
  const { conversation_id, guest_id, invitee, inviter } = invitation;
  // Otherwise an old link would undo every removal from the group.
  if (hasLeft(site, invitation, jid) || isOver(site, invitation)) {
    return false;
  }
  const isRemoved = hasLeft(site, invitation, invitee);
  const guest = guest_id && customerAddress(guest_id);
  const room = conversation_id && conversationById(site, conversation_id);
  const isMember = room && peopleIn(site, room).includes(jid);
  if (guest && !isMember && ![guest, invitee, inviter].includes(jid)) {
    acceptAsGuest(site, guest);
    // Whoever talks with the guest is somebody else, who only tries the link.
    if (!sharesConversation(site, guest, jid)) {
      takeOver(site, guest, jid);
      site.db.run(
        'UPDATE invitations SET invitee = ?, taken_at = ?, guest_id = ? WHERE guest_id = ?',
        jid,
        site.archiveIds.next(site.now()),
        isCustomer(jid) ? localPart(jid) : guest_id,
        guest_id,
      );
    }
  }
  if (isRemoved) {
    return true;
  }
  if (room) {
    join(site, room, jid);
  } else if (jid === guest || jid === invitee) {
    openInvitedChat(site, invitation, jid);
  }
  if (jid === guest || jid === invitee) {
    site.db.update('invitations', invitation.id, {
      status: 'accepted',
      ...(jid === guest && { invitee: guest, taken_at: null }),
    });
  }
  return true;
}

/** Whoever proves that a number is theirs is the one who was invited by SMS, also without the link. */
export function claimInvitations(site: Site, number: string, jid: Addr): void {
  const open = site.db.all<{ id: Id }>(
    `SELECT id FROM invitations WHERE kind = 'conversation' AND recipient = ? AND id IN
       (SELECT payload ->> 'invitationId' FROM secrets WHERE purpose = 'invitation' AND expires_at > ?)`,
    number,
    site.now(),
  );
  for (const { id } of open) {
    // With the first one come all that the same guest has.
    const invitation = invitationById(site, id);
    if (isCustomer(invitation.invitee!)) {
      acceptInvitation(site, invitation, jid);
    }
  }
}

/** If somebody else's account has taken the chat, the invited person gets what was written to them until then. */
function openInvitedChat(site: Site, invitation: InvitationRow, jid: Addr): void {
  const { account_id, created_at, invitee, inviter, taken_at } = invitation;
  const taken =
    taken_at && !chatBetween(site, inviter, jid) ? chatBetween(site, inviter, invitee!) : undefined;
  const chat = openChat(site, account_id, inviter, jid);
  const written = site.db.all<ArchiveRow>(
    `SELECT * FROM archive WHERE conversation_id = ? AND author = ? AND id < ? AND kind = 'message' ORDER BY id`,
    taken?.id,
    inviter,
    taken_at,
  );
  for (const row of written) {
    if (timeOf(row.id).getTime() >= created_at) {
      const content = contentOf(row);
      const references = copyFiles(site, row.conversation_id, inviter, content.references);
      post(site, chat, { ...content, references, id: newId(), author: inviter });
    }
  }
}

function join(site: Site, room: Conversation, jid: Addr): void {
  if (peopleIn(site, room).includes(jid)) {
    return;
  }
  setAffiliation(site, room, jid, 'member');
  tellAffiliations(site, room, [{ jid, affiliation: 'member' }]);
}

/** Adds a guest to all that they are invited into, unless they, or the account that has used it, were removed since. */
export function acceptAsGuest(site: Site, guest: Addr): void {
  const invitations = site.db.all<InvitationRow>(
    'SELECT * FROM invitations WHERE guest_id = ?',
    localPart(guest),
  );
  for (const invitation of invitations) {
    acceptInvitation(site, invitation, guest);
  }
}
