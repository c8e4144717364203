import { PRESENCE_STATUS, type PresenceStatus } from '../../app/appConstants';
import { intl } from '../../app/language/intl';
import { texts } from '../texts';

/** What the dot on an avatar means, for those who don't see it. */
export function presenceText(status: PresenceStatus): string {
  return status === PRESENCE_STATUS.UNAVAILABLE
    ? ''
    : intl.formatMessage(status === PRESENCE_STATUS.AWAY ? texts.away : texts.available);
}

/** Somebody's name in a row, as it is read out. */
export function nameWithPresence(name: string, status: PresenceStatus = PRESENCE_STATUS.UNAVAILABLE): string {
  return [name, presenceText(status)].filter(Boolean).join(', ');
}
