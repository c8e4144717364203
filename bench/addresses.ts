import type { Address } from 'core-client';

/** As the client hands them out: parsed, and in every form. */
export function addressOf(local: string, domain: string, resource = ''): Address {
  const bare = `${local}@${domain}`;
  const full = resource ? `${bare}/${resource}` : bare;
  const unescaped = { unescapedLocal: local, unescapedBare: bare, unescapedFull: full };
  return { local, domain, resource, bare, full, ...unescaped, prepped: true };
}
