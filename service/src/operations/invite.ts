/*
 * Invites people to the team or into conversations, opens invitation links, and hands out referral
 * links. Sending gives one result per invitee, so a bad address fails alone, while a wrong team, a
 * missing admin role or an unsuitable room refuses the whole request. A conversation invitation is
 * used in two steps: getConversationInviteInfo exchanges the link's token for a guest session and
 * an invite_token, and joinToConversationFromInviteLink accepts the invitation with that
 * invite_token for whoever is then the caller.
 */
import type { ConversationInviteResult, InviteResult } from 'core-client';
import * as v from 'valibot';
import { sendEmail } from '../letters.ts';
import { isCustomer, localPart } from '../messaging/addresses.ts';
import { chatBetween, conversationAt } from '../messaging/conversations.ts';
import {
  acceptInvitation,
  guestOf,
  invitationById,
  inviteToConversation,
  inviteToTeam,
  isOver,
  repeatTeamInvitation,
  withdrawTeamInvitation,
} from '../people/invitations.ts';
import { companyName, isAdmin, userAt, userByEmail, userById } from '../people/people.ts';
import { e164, homeOf, ownersOf } from '../people/reachable.ts';
import { notFound, Refusal } from '../refusal.ts';
import { openToken } from '../sessions/secrets.ts';
import { type Caller, openSession } from '../sessions/sessions.ts';
import type { Site } from '../site.ts';
import { address, email, id, list, optional, text, unused } from './arguments.ts';
import { forAnyone, forSession, forUser, type Handlers } from './operation.ts';

const failed = (message: string): InviteResult => ({ status: 'failed', message });

/**
 * A function rather than a constant, so that each throw gets an error with its own stack trace.
 */
const noLongerIn = () => new Refusal('You are no longer in this conversation.', 410);

/**
 * Gives undefined for a bad address instead of throwing, so that the caller can answer for that
 * one invitee and go on with the rest.
 */
const emailIn = (typed: string | undefined) => {
  const checked = v.safeParse(email, typed);
  return checked.success ? checked.output : undefined;
};

const referralLink = ({ id }: Caller, page: string) => `https://www.kalvora.example/${page}/${id}`;

/**
 * Returns nothing and refuses by throwing, so it has to be called before the work it guards.
 */
function checkAdmin(site: Site, caller: Caller): void {
  if (!isAdmin(site, caller)) {
    throw new Refusal('Only admins can invite people to the team.', 403);
  }
}

export const invite: Handlers<'InviteService'> = {
  sendInvite: forUser(
    [
      v.object({
        team_id: id,
        invitee_list: list(v.object({ invitee_email: optional(text), invitee_mobile: optional(text) })),
      }),
    ],
    ({ site, caller }, { team_id, invitee_list }) => {
      // Checked before the list is walked, so a refused request sends no invitation at all.
      if (team_id !== caller.accountId) {
        throw notFound('team');
      }
      checkAdmin(site, caller);
      const home = homeOf(site, caller.id);
      return invitee_list.map(({ invitee_email, invitee_mobile }): InviteResult => {
        const typed = invitee_email ?? invitee_mobile ?? '';
        // An invitee is reached by e-mail if one is given, otherwise by phone number. Both ways
        // end in a falsy recipient when the input can't be used, and the message names the kind
        // that was tried.
        const recipient = invitee_email ? emailIn(typed) : e164(typed, home);
        if (!recipient) {
          return failed(`“${typed}” is no ${invitee_email ? 'e-mail address' : 'phone number'}.`);
        }
        // Owners of the address can be customers as well. They don't count as members, so a
        // customer of the company can still be invited to the team.
        const isMember = ownersOf(site, caller.accountId, recipient).some((jid) => !isCustomer(jid));
        if (isMember) {
          return failed(`${typed} is already in your team.`);
        }
        // The order of the checks matters for the message: the caller's own team has been ruled
        // out above, so a user found here is reported as belonging to another company.
        if (userByEmail(site, recipient)) {
          return failed(`${typed} has an account in another company.`);
        }
        inviteToTeam(site, caller, recipient);
        return { status: 'sent' };
      });
    },
  ),

  cancelInvite: forUser([id], ({ site, caller }, invitationId) => {
    checkAdmin(site, caller);
    withdrawTeamInvitation(site, caller, invitationId);
  }),

  resendInvite: forUser([id], ({ site, caller }, invitationId) => {
    checkAdmin(site, caller);
    repeatTeamInvitation(site, caller, invitationId);
  }),

  sendConversationInvite: forUser(
    [
      v.object({
        jid: optional(address),
        invitee_list: list(
          v.object({
            first_name: optional(text),
            last_name: optional(text),
            invitee_email: optional(text),
            invitee_mobile: optional(text),
          }),
        ),
      }),
    ],
    ({ site, caller }, { jid, invitee_list }) => {
      // Without a jid there is no room, and the invitation is made without a conversation id.
      const room = jid && conversationAt(site, caller.jid, jid);
      // Refused before the first invitee is handled, so that nobody is invited when the room
      // doesn't fit.
      if (room && room.kind !== 'group') {
        throw new Refusal('People can only be invited into groups.');
      }
      return invitee_list.map(
        ({ first_name = '', last_name = '', invitee_email, invitee_mobile }): ConversationInviteResult => {
          // One usable way to reach the person is enough: a mistyped e-mail address counts as
          // none, and a valid number still gets the invitation sent.
          const invitee = {
            firstName: first_name,
            lastName: last_name,
            email: emailIn(invitee_email),
            number: e164(invitee_mobile ?? '', homeOf(site, caller.id)),
          };
          if (!invitee.email && !invitee.number) {
            return { ...failed('An e-mail address or phone number is needed.'), invite_type: 'PARTICIPANT' };
          }
          // The returned jid decides the type in the answer: a customer's address gives
          // PARTICIPANT, any other USER.
          const invitee_jid = inviteToConversation(site, caller, invitee, room ? room.id : undefined);
          return {
            status: 'sent',
            invitee_jid,
            invite_type: isCustomer(invitee_jid) ? 'PARTICIPANT' : 'USER',
          };
        },
      );
    },
  ),

  getConversationInviteInfo: forAnyone([text], ({ site }, linkToken) => {
    const link = openToken(site, 'invitation', linkToken);
    if (!link) {
      throw new Refusal('This invitation is not valid, or no longer.', 410);
    }
    // The token only carries the invitation's id. The invitation is loaded anew, because it may
    // have ended since the link was sent.
    const invitation = invitationById(site, link.invitationId);
    if (isOver(site, invitation)) {
      throw noLongerIn();
    }
    const { account_id, conversation_id, id, invitee, inviter, recipient } = invitation;
    // The session opened below is for this guest even if the invitee turns out to be a user of the
    // service.
    const guest = guestOf(site, invitation);
    const user = userAt(site, invitee!);
    // True only if the invited address is one of the user's own, not if the user came in through
    // an invitation sent to a different address.
    const isOwnAddress = user && ownersOf(site, user.account_id, recipient).includes(user.jid);
    // For an invitee who isn't a user, invitee_email is the invited address, or empty if that was
    // a phone number, told by the missing “@”. Without a conversation in the invitation, the chat
    // between inviter and invitee is used, and conversation_id stays undefined if they have none.
    return {
      token: openSession(site, guest),
      invite_token: id,
      invitee_id: localPart(guest),
      invitee_type: user ? 'USER' : 'PARTICIPANT',
      // Whose account has come in instead of the invited address is nobody's business.
      invitee_email: user ? (isOwnAddress ? user.email : '') : recipient.includes('@') ? recipient : '',
      conversation_id: conversation_id ?? chatBetween(site, inviter, invitee!)?.id,
      company_name: companyName(site, account_id),
      conversation_type: conversation_id ? 'GROUP' : 'ONE_ONE',
    };
  }),

  referFriends: forUser([list(email)], ({ site, caller }, friends) => {
    const { first_name, last_name } = userById(site, caller.id);
    for (const friend of friends) {
      sendEmail(
        site,
        friend,
        `${first_name} ${last_name} recommends Kalvora: ${referralLink(caller, 'join')}`,
      );
    }
  }),

  getReferralUrl: forUser(
    [v.object({ type: optional(v.literal('AFFILIATE')), app: unused, fields: unused })],
    ({ caller }, { type }) => {
      // The schema lets only AFFILIATE or nothing through, so the presence of a type is enough to
      // choose between the two offers.
      const url = referralLink(caller, type ? 'partner' : 'join');
      // Encoded as numeric character references, as the app expects.
      return {
        offer_string: type
          ? 'Earn 20 &#37; of what everybody pays who joins through your link.'
          : 'Get &#36;5 for every friend who joins, and give them &#36;5 too.',
        url,
        message_to_share: `I chat and call with Kalvora &#128222; Join me: ${url}`,
      };
    },
  ),

  joinToConversationFromInviteLink: forSession([id], ({ site, caller }, inviteToken) => {
    // The token here is the invitation's id, as returned in invite_token, not the token from the
    // link. A falsy result means that the invitation couldn't be accepted.
    if (!acceptInvitation(site, invitationById(site, inviteToken), caller.jid)) {
      throw noLongerIn();
    }
  }),
};
