import type { Id } from 'core-client';

/** Ids are compared and searched as texts: a number would match no other id, or crash a screen. */
export function readId(id: Id | number | null | undefined): Id | null {
  return id == null ? null : String(id);
}
