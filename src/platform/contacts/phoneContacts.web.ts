import { isDevelopmentBuild } from '../lifecycle/isDevelopmentBuild';
import type { PhoneContacts } from './phoneContacts';
import { sampleContact } from './sampleContacts';

/**
 * A browser has no address book, so development builds use a made-up one. Its size can be set:
 * `localStorage.setItem('phoneContacts', '5000')`.
 */
function getCount(): number {
  return Number(localStorage.getItem('phoneContacts') ?? 40);
}

export const phoneContacts: PhoneContacts = {
  isAuthorized: async () => isDevelopmentBuild,
  requestAccess: async () => isDevelopmentBuild,
  getCount: async () => getCount(),
  getRange: async (offset, count) =>
    Array.from({ length: Math.min(count, getCount() - offset) }, (_, index) => sampleContact(offset + index)),
  onChange: () => () => {},
  showCard: async () => {},
};
