import { ChatHosts } from './chatHosts';
import { splitJid } from './persistedJid';

const PHONE_NUMBER_DOMAIN = 'number.';

/** The full address of somebody in a group room: the room's address, with the member's own as the resource. */
export function isGroupJid(jid: string): boolean {
  const { domain, resource } = splitJid(jid);
  // A device of a team user may carry any name, also one with an "@".
  return resource.includes('@') && domain !== ChatHosts.ONE_TO_ONE_HOST;
}

export function isPhoneNumberJid(jid: string): boolean {
  return splitJid(jid).domain.startsWith(PHONE_NUMBER_DOMAIN);
}

/** Who speaks, by the address of a room's occupant. */
export function getUserJidFromGroupJid(jid: string): string | undefined {
  return jid.split('/', 2)[1];
}

export function getBareJidFromFullJid(jid: string): string {
  return jid.split('/', 1)[0]!;
}

/** The author behind a sender's full address: in a room the member who wrote, not the room. */
export function getUserJidFromFullJid(jid: string): string {
  return (isGroupJid(jid) && getUserJidFromGroupJid(jid)) || getBareJidFromFullJid(jid);
}

/** The address of a group call, by the SIP token that the call service gives it. */
export function getConferenceJidFromSipToken(sipToken: string): string {
  return `${sipToken.replace('CR', 'cr')}@${ChatHosts.CONFERENCE_HOST}`;
}
