import { LOAD_STATES } from '../../app/appConstants';
import type { AnyConversation } from '../conversations/AnyConversation';

/**
 * Nobody writes into what they can't read. Messages that are there can be answered whatever has failed since, and a
 * new chat has none.
 */
export function canWriteIn({ isEmpty, loadingStatus, mergedMessages }: AnyConversation): boolean {
  return loadingStatus !== LOAD_STATES.ERROR || mergedMessages.length > 0 || isEmpty;
}
