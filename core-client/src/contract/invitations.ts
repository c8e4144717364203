import type { TokenSet } from './session.ts';
import type { Addr, Id, OrOther } from './values.ts';

export interface Invitation {
  /** The guest's session. */
  token: TokenSet;
  invite_token: string;
  /** A customer's id. */
  invitee_id: Id;
  invitee_type: 'USER' | 'PARTICIPANT';
  /** Empty when the invitation has come to an account that is not known by the invited address. */
  invitee_email: string;
  conversation_id?: Id;
  company_name: string;
  conversation_type: 'GROUP' | 'ONE_ONE';
}

export interface ConversationInvitee {
  first_name: string;
  last_name: string;
  invitee_email?: string;
  invitee_mobile?: string;
}

export interface InviteResult {
  status: OrOther<'failed'>;
  message?: string;
}

export interface ConversationInviteResult extends InviteResult {
  invitee_jid?: Addr;
  /** Any other type is a user. */
  invite_type: OrOther<'PARTICIPANT'>;
}

export interface InviteService {
  /** One result for each invitee. */
  sendInvite(invite: {
    team_id: Id;
    invitee_list: { invitee_email: string }[] | { invitee_mobile: string }[];
  }): Promise<InviteResult[]>;
  cancelInvite(invitationId: Id): Promise<void>;
  resendInvite(invitationId: Id): Promise<void>;
  /** `jid`: a group. Results in the order sent. */
  sendConversationInvite(invite: {
    jid?: Addr;
    invitee_list: ConversationInvitee[];
  }): Promise<ConversationInviteResult[]>;
  getConversationInviteInfo(linkToken: string): Promise<Invitation>;
  /** The signed-in account becomes a member, and gets all that the invited person has as a guest. */
  joinToConversationFromInviteLink(inviteToken: string): Promise<void>;
  referFriends(emails: string[]): Promise<void>;
  getReferralUrl(query: {
    fields: 'offer_string';
    app: 'iOS' | 'Android';
    type?: 'AFFILIATE';
  }): Promise<{ offer_string?: string; url?: string; message_to_share?: string }>;
}
