import type { ShortPerson } from 'core-client';
import { saved } from '../../app/state/model';
import { Person } from '../team/Person';
import { MEMBER_TYPES } from './memberTypes';
import { showShortAvatar } from './showShortAvatar';

/**
 * A user of the service outside the user's team, of whom little is known. The cast leaves out what is static in
 * `Person`, whose `deserialize` reads another record.
 */
export class LimitedUser extends (Person as new () => Person) {
  @saved accessor companyName: string | null = null;

  constructor() {
    super();
    this.type = MEMBER_TYPES.LIMITED_USER;
  }

  override get avatar(): string | null {
    return this.jid;
  }

  static deserialize(record: ShortPerson): LimitedUser {
    const user = new LimitedUser();
    user.id = record.jid ?? null;
    user.jid = record.jid ?? null;
    user.firstName = record.first_name ?? null;
    user.lastName = record.last_name ?? null;
    user.companyName = record.company ?? null;
    showShortAvatar(record);
    return user;
  }
}
