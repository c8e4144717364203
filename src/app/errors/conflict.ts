import type { MessageDescriptor } from 'react-intl';
import { intl } from '../language/intl';
import { createCustomError } from './apiErrors';

const CONFLICT = 409;

/** Others have changed meanwhile what the user wants to change. The service refuses in the same way. */
export function createConflict(reason: MessageDescriptor): Error {
  return createCustomError({ code: CONFLICT, detail: intl.formatMessage(reason) });
}

export function isConflict(error: unknown): error is { detail?: string } {
  return (error as { code?: unknown } | undefined)?.code === CONFLICT;
}
