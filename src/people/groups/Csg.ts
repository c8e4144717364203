import type { Addr, Group, Id } from 'core-client';
import { computed } from 'mobx';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { isolated } from '../../app/language/isolated';
import { saved } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Person } from '../team/Person';

type GroupMember = Group['member_list'][number];

/** A customer-service group: the team members who answer one kind of customers. Screens call it a team. */
export class Csg extends StoreAwareModel {
  @saved accessor csgId: Id = '';
  @saved accessor csgJid: Addr = '';
  @saved accessor teamId: Id = '';
  @saved accessor teamJid: Addr = '';
  @saved accessor accountId: Id = '';
  @saved accessor name = '';
  @saved accessor membersList: readonly GroupMember[] = [];
  /** The group stands for the entire team. */
  @saved accessor isDefault = false;

  get people(): Person[] {
    return this.membersList.map(({ user_jid }) => this.stores.peopleStore.getPersonByJid(user_jid));
  }

  /** The group's key in a member's global presence. */
  get partialCsgJid(): string {
    return this.csgJid.split('@', 1)[0]!;
  }

  @computed get membersFirstNamesCount(): ReadonlyMap<string | null, number> {
    const counts = new Map<string | null, number>();
    for (const { firstName } of this.people) {
      counts.set(firstName, (counts.get(firstName) ?? 0) + 1);
    }
    return counts;
  }

  isMemberOnlyFirstName(firstName: string | null): boolean {
    return this.membersFirstNamesCount.get(firstName) === 1;
  }

  /** Names as many members as the limit allows, by their first names where these tell them apart. */
  getMemberNames(limit: number): string {
    const { people } = this;
    const names = people
      .slice(0, limit)
      .map(({ firstName, name }) => (firstName && this.isMemberOnlyFirstName(firstName) ? firstName : name));
    if (people.length > limit) {
      names.push(intl.formatMessage(commonMessages.more, { number: people.length - limit }));
    }
    return names.map(isolated).join(', ');
  }

  static deserialize(record: Group): Csg {
    const csg = new Csg();
    csg.csgId = record.csg_id ?? '';
    csg.csgJid = record.csg_jid ?? '';
    csg.teamId = record.team_id ?? '';
    csg.teamJid = record.team_jid ?? '';
    csg.accountId = record.account_id ?? '';
    csg.name = record.name ?? '';
    csg.membersList = (record.member_list ?? []).filter(Boolean);
    csg.isDefault = Boolean(record.default);
    return csg;
  }
}
