import type { Id } from 'core-client';

/** Ids are compared, and searched, as texts: a number in their place would be nobody's, or stop whoever draws it. */
export function readId(id: Id | number | null | undefined): Id | null {
  return id == null ? null : String(id);
}
