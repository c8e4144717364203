/*
 * Sends invitations to the team, to groups and to chats, and brings the answers back into the
 * app's state. Team invitations are compared with those that already exist, so that a repeated
 * attempt leaves out people who are already covered. Conversation invitations go out as one list,
 * and their answers are matched to people by position, which makes the order of that list
 * essential. Failures are shown to the user one by one, and the callers learn of them by an
 * exception or by the list of people returned.
 */
import type { Addr, ConversationInvitee, ConversationInviteResult, TeamInvitation } from 'core-client';
import { action } from 'mobx';
import { createCustomError, handleApiError } from '../app/errors/apiErrors';
import { Creations } from '../app/errors/Creations';
import { ensureGone } from '../app/errors/ensureGone';
import { getCoreClient } from '../app/session/coreClient';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import type { AnyPerson } from '../people/AnyPerson';
import { Contact } from '../people/contacts/Contact';
import { getConversationInviteData } from '../people/contacts/getConversationInviteData';

export class InviteStore extends StoreAwareModel {
  private readonly invitations = new Creations<TeamInvitation[]>();

  /** Invites people to the user's team. Shows the reason for each failure, and throws when nobody could be invited. */
  async sendInvite(values: readonly string[], kind: 'email' | 'sms'): Promise<void> {
    const { accountStore, peopleStore, userStore } = this.stores;
    // The ids from before the attempt. A team invitation whose id is not among them counts as new,
    // and so as a result of this call.
    const known = new Set(peopleStore.invitations.map(({ id }) => id));
    const findNew = async () => {
      const { invitation_list = [] } = await accountStore.getTeamData();
      return invitation_list.filter(({ id }) => !known.has(id));
    };
    const results = await this.invitations.make(findNew, async (found = []) => {
      // Values for which a new invitation was found are not sent again. Of three values with one
      // found, the other two are requested; if all were found, there is no request and the empty
      // result counts as no failure.
      const others = values.filter((value) => !found.some((invitation) => isFor(invitation, value)));
      const invitation = {
        team_id: accountStore.teamId!,
        invitee_list:
          kind === 'email'
            ? others.map((invitee_email) => ({ invitee_email }))
            : others.map((invitee_mobile) => ({ invitee_mobile })),
      };
      return others.length ? userStore.ask(({ InviteService }) => InviteService.sendInvite(invitation)) : [];
    });
    const failed = results.filter(({ status }) => status === 'failed');
    for (const { message } of failed) {
      handleApiError({ error: { message } });
    }
    // With two failures out of three values the call still succeeds after showing two messages;
    // with three out of three it throws. An empty list of values throws too, as 0 equals 0.
    if (failed.length === values.length) {
      throw createCustomError({});
    }
  }

  async cancelInvite({ id }: Pick<TeamInvitation, 'id'>): Promise<void> {
    await ensureGone(this.stores.userStore.ask(({ InviteService }) => InviteService.cancelInvite(id)));
  }

  async resendInvite({ id }: Pick<TeamInvitation, 'id'>): Promise<void> {
    await this.stores.userStore.ask(({ InviteService }) => InviteService.resendInvite(id));
  }

  /** Recommends the service to people by their e-mail addresses. */
  async referFriends(emails: readonly string[]): Promise<void> {
    await this.stores.userStore.ask(({ InviteService }) => InviteService.referFriends([...emails]));
  }

  /**
   * Invites people to a group by mail or phone, or to a chat with the user if there is no group. Contacts get a chat
   * address from it. Yields those for whom it has failed.
   */
  async inviteToConversation({
    people = [],
    groupConversationJid,
    excludeTeammates = false,
  }: {
    people?: readonly AnyPerson[];
    groupConversationJid?: Addr;
    excludeTeammates?: boolean;
  }): Promise<AnyPerson[]> {
    const { conversationPeopleStore, peopleStore, userStore } = this.stores;
    // Noted before the first wait and checked again once the service has answered, so that answers
    // meant for one user are not applied after a switch to another.
    const { uniqueLocalId: session } = userStore;
    // Without the flag the set is empty and nobody is left out.
    const teammates = new Set<Addr | null>(excludeTeammates ? peopleStore.existingPeopleJids : []);
    const invitees = people
      .filter(({ jid }) => !teammates.has(jid))
      .map((person) => ({ person, record: inviteeRecordOf(person) }));
    // Drops those without a record but keeps the order, on which the matching of the answers
    // relies.
    const invited = invitees.flatMap(({ person, record }) => (record ? [{ person, record }] : []));
    const others = invitees.filter(({ record }) => !record);
    // People with neither mail nor number cannot be invited, but their details are loaded by chat
    // address. This comes before the early return, so it also happens when nobody is left to
    // invite.
    await conversationPeopleStore.getConversationPeopleDetailsByJid(
      others.flatMap(({ person }) => person.jid ?? []),
    );
    if (!invited.length) {
      return [];
    }
    const { InviteService } = await getCoreClient();
    const results = await InviteService.sendConversationInvite({
      jid: groupConversationJid,
      invitee_list: invited.map(({ record }) => record),
    });
    userStore.throwIfOtherUser(session);
    // The people behind the new addresses are loaded first; the contacts receive the addresses
    // afterwards.
    await conversationPeopleStore.getConversationPeopleDetailsByJid(
      results.flatMap(({ invitee_jid }) => invitee_jid ?? []),
    );
    return this.takeInviteResults(
      invited.map(({ person }) => person),
      results,
    );
  }

  /**
   * One action for all answers, so observers see the contacts change together.
   */
  @action
  private takeInviteResults(
    people: readonly AnyPerson[],
    results: readonly ConversationInviteResult[],
  ): AnyPerson[] {
    // The filter also does the work: for each person it stores the address, shows a failure and
    // then keeps those who failed. If the second answer of three has failed, the result is the
    // second person.
    return people.filter((person, place) => {
      // A person for whom there is no answer gets no address and does not count as failed.
      const { status, message, invitee_jid, invite_type } = results[place] ?? {};
      // A contact who already has a chat person keeps the address they have.
      if (invitee_jid && person instanceof Contact && !person.conversationPerson) {
        const address = invite_type === 'PARTICIPANT' ? 'participantJid' : 'userJid';
        person[address] = invitee_jid;
        // `person` may be a copy, on which the user has selected one of the contact's numbers.
        const held = this.stores.contactsStore.findOriginal(person);
        if (held) {
          held[address] = invitee_jid;
        }
      }
      if (status === 'failed') {
        handleApiError({ error: { message } });
      }
      return status === 'failed';
    });
  }
}

/** The service keeps numbers with their country. */
function isFor({ invitee_email, invitee_mobile = '' }: TeamInvitation, typed: string): boolean {
  // Mail addresses are compared regardless of case. A number is reduced to its digits without
  // leading zeros and compared with the end of the stored one: "070 174 01 23" becomes
  // "701740123", which fits "+46701740123".
  return invitee_email
    ? invitee_email.toLowerCase() === typed.toLowerCase()
    : invitee_mobile.endsWith(typed.replace(/\D/g, '').replace(/^0+/, ''));
}

/** Undefined without a mail address and a number. */
function inviteeRecordOf(person: AnyPerson): ConversationInvitee | undefined {
  // Mail and number are both sent if both exist. A missing one is left out of the record
  // altogether, while missing names are sent as empty texts.
  const { firstName, lastName, email, phoneNumber } = getConversationInviteData(person);
  return email || phoneNumber
    ? {
        first_name: firstName ?? '',
        last_name: lastName ?? '',
        ...(email && { invitee_email: email }),
        ...(phoneNumber && { invitee_mobile: phoneNumber }),
      }
    : undefined;
}
