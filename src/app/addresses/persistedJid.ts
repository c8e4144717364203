import type { Address } from 'core-client';
import { toUnicode } from 'punycode/';

/** A parsed chat address, as models hold it and as their documents keep it. */
export type PersistedJid = Address;

/** The characters that a local part can't hold, and what stands for them there. */
const ESCAPES: [character: string, sequence: string][] = [
  [' ', '\\20'],
  ['"', '\\22'],
  ['&', '\\26'],
  ["'", '\\27'],
  ['/', '\\2f'],
  [':', '\\3a'],
  ['<', '\\3c'],
  ['>', '\\3e'],
  ['@', '\\40'],
  ['\\', '\\5c'],
];
const SEQUENCES = new Map(ESCAPES);
const CHARACTERS = new Map(ESCAPES.map(([character, sequence]) => [sequence, character]));
const ESCAPE_SEQUENCE = /\\(?:2[0267f]|3[ace]|40|5c)/g;
/** A backslash only has to be escaped where it would begin a sequence of its own. */
const TO_ESCAPE = /[ "&'/:<>@]|\\(?=2[0267f]|3[ace]|40|5c)/g;

/** Takes an address text apart. */
export function parseJid(text: string): PersistedJid {
  const { local, domain, resource } = splitJid(text);
  return addressOf(local, domain, resource);
}

/** Puts an address together from parts as people know them. */
export function makeJid(local: string, domain: string, resource = ''): PersistedJid {
  return addressOf(
    local.replace(TO_ESCAPE, (character) => SEQUENCES.get(character)!),
    domain,
    resource,
  );
}

/** The parts of an address text as they stand in it. */
export function splitJid(text: string): { local: string; domain: string; resource: string } {
  const slash = text.indexOf('/');
  const bare = slash > 0 ? text.slice(0, slash) : text;
  const at = bare.indexOf('@');
  return {
    local: at > 0 ? bare.slice(0, at) : '',
    domain: at > 0 ? bare.slice(at + 1) : bare,
    resource: slash > 0 ? text.slice(slash + 1) : '',
  };
}

function addressOf(local: string, givenDomain: string, resource: string): PersistedJid {
  const domain = readableDomain(givenDomain.replace(/\.$/, ''));
  const unescapedLocal = local.replace(ESCAPE_SEQUENCE, (sequence) => CHARACTERS.get(sequence)!);
  const bare = local ? `${local}@${domain}` : domain;
  const unescapedBare = local ? `${unescapedLocal}@${domain}` : domain;
  const withResource = (address: string) => (resource ? `${address}/${resource}` : address);
  return {
    local,
    domain,
    resource,
    bare,
    full: withResource(bare),
    unescapedLocal,
    unescapedBare,
    unescapedFull: withResource(unescapedBare),
    prepped: /^[\0-\x7f]*$/.test(local + domain + resource),
  };
}

/** Domain names beyond ASCII travel in a form of their own ("xn--..."). */
function readableDomain(domain: string): string {
  try {
    return toUnicode(domain);
  } catch {
    return domain;
  }
}
