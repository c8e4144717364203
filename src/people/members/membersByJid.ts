import type { Addr } from 'core-client';
import { untracked } from 'mobx';
import type { Member } from './Member';

/** An index of members by chat address; of two with one address the later one counts. */
export function membersByJid<Kind extends Member>(members: Iterable<Kind>): ReadonlyMap<Addr, Kind> {
  const index = new Map<Addr, Kind>();
  const held = [...members];
  // Members keep their addresses, so thousands of them need not be watched.
  untracked(() => {
    for (const member of held) {
      if (member.jid) {
        index.set(member.jid, member);
      }
    }
  });
  return index;
}

export function hasSameMembers(one: ReadonlyMap<Addr, Member>, other: ReadonlyMap<Addr, Member>): boolean {
  if (one.size !== other.size) {
    return false;
  }
  for (const [jid, member] of one) {
    if (other.get(jid) !== member) {
      return false;
    }
  }
  return true;
}
