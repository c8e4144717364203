import type { CallSettings, Id } from 'core-client';
import type { Site } from '../site.ts';
import { userById } from './people.ts';

const ring = { action: 'ring', ring_time: '20' } as const;

const firstCallSettings: CallSettings = {
  incoming: {
    first_action: { ...ring, show: 'caller', to: 'myphones', id: '' },
    second_action: { action: 'forward', to: 'voicemail', id: '' },
    standard_action: { ...ring, to: 'all_internet' },
  },
  outgoing: { show: 'auto', callthru_pin: '' },
};

export function callSettingsOf(site: Site, userId: Id): CallSettings {
  const { call_settings } = userById(site, userId);
  return call_settings ? JSON.parse(call_settings) : firstCallSettings;
}
