import type { Addr, Address, Id, SipToken } from 'core-client';
import { chatHosts, PHONE_NUMBER_HOST } from 'core-client/hosts';

const customerHost = 'customers.kalvora.example';
const groupHost = 'csgs.kalvora.example';
const teamHost = 'teams.kalvora.example';

export const userAddress = (id: string): Addr => `${id}@${chatHosts.ONE_TO_ONE_HOST}`;
export const customerAddress = (id: string): Addr => `${id}@${customerHost}`;
export const csgAddress = (id: string): Addr => `csg.${id}@${groupHost}`;
export const teamAddress = (accountId: string): Addr => `${accountId}@${teamHost}`;
export const numberAddress = (e164: string): Addr => `${e164}@${PHONE_NUMBER_HOST}`;
/** Author of the notes that hold proposed answers. */
export const answerFinder: Addr = `ai@${chatHosts.CSG_HOST}`;

/** Of a conference; its token for phones is written like the first part, in capitals where it begins. */
export const conferenceAddress = (conversationId: Id): Addr =>
  `cr${conversationId}@${chatHosts.CONFERENCE_HOST}`;
export const sipTokenOf = (conversationId: Id): SipToken => `CR${conversationId}`;
export const isConference = (address: Addr) => domainOf(address) === chatHosts.CONFERENCE_HOST;
/** The group that a conference's address or token belongs to. */
export const conversationOfConference = (place: Addr | SipToken): Id =>
  (place.split('@', 1)[0] ?? '').slice(2);

export const localPart = (address: Addr) => address.slice(0, address.indexOf('@'));
export const domainOf = (address: Addr) => address.slice(address.indexOf('@') + 1);
export const isNumber = (address: Addr) => domainOf(address) === PHONE_NUMBER_HOST;
export const isCustomer = (address: Addr) => domainOf(address) === customerHost;
/** Of a customer-service group. */
export const isCsg = (address: Addr) => domainOf(address) === groupHost;
/** Of a conversation that has an address of its own. */
export const isRoom = (address: Addr) =>
  [chatHosts.GROUP_CONV_HOST, chatHosts.CSG_HOST].includes(domainOf(address));

const escapes: Record<string, string> = {
  '20': ' ',
  '22': '"',
  '26': '&',
  '27': "'",
  '2f': '/',
  '3a': ':',
  '3c': '<',
  '3e': '>',
  '40': '@',
  '5c': '\\',
};

/** `address`: bare; `resource`: a device, or in rooms the bare address of who speaks. */
export function parsed(address: Addr, resource = ''): Address {
  const at = address.indexOf('@');
  const local = at > 0 ? address.slice(0, at) : '';
  const domain = at > 0 ? address.slice(at + 1) : address;
  const unescapedLocal = local.replace(/\\([0-9a-f]{2})/g, (whole, code: string) => escapes[code] ?? whole);
  const unescapedBare = local ? `${unescapedLocal}@${domain}` : domain;
  const withResource = (bare: string) => (resource ? `${bare}/${resource}` : bare);
  return {
    local,
    domain,
    resource,
    bare: address,
    full: withResource(address),
    unescapedLocal,
    unescapedBare,
    unescapedFull: withResource(unescapedBare),
    prepped: true,
  };
}
