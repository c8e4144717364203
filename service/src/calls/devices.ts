/*
 * Passes the coming and going of a user's device on to that user's sides in all current calls,
 * which are found by address.
 */
import type { Connection } from '../connections.ts';
import type { Site } from '../site.ts';
import { Person } from './person.ts';

function personsOf({ switchboard }: Site, { caller }: Connection): Person[] {
  return [...switchboard.calls].flatMap(({ sides }) =>
    sides.filter((side) => side instanceof Person).filter(({ jid }) => jid === caller?.jid),
  );
}

/** A device that comes online rings for the user's waiting calls, like the others. */
export function ringOn(site: Site, device: Connection): void {
  for (const person of personsOf(site, device)) {
    person.ringOn(device);
  }
}

export function onLinkLost(site: Site, device: Connection, hasLeft: boolean): void {
  for (const person of personsOf(site, device)) {
    // The user may be talking on another device, whose call must go on.
    if (person.isOn(device)) {
      person.onDeviceLost(hasLeft);
    }
  }
}
