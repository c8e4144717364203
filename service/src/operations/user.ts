import * as v from 'valibot';
import { teamAddress } from '../messaging/addresses.ts';
import { teamMember, teamOf, userById, userRecord } from '../people/people.ts';
import { forUser, type Handlers } from './operation.ts';

export const user: Handlers<'User'> = {
  getUserData: forUser([v.unknown()], ({ site, caller }) => userRecord(site, userById(site, caller.id))),

  getUserTeam: forUser([v.unknown()], ({ site, caller }) => ({
    team_id: caller.accountId,
    team_jid: teamAddress(caller.accountId),
    member_list: teamOf(site, caller.accountId).map((member) => teamMember(site, member)),
  })),
};
