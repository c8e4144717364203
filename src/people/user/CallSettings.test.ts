/*
 * Checks that call settings survive the way from the service's document to the model and back,
 * since they are saved as a whole and a lost field would be lost for good.
 */
import type { CallSettings as CallSettingsRecord } from 'core-client';
import { CallSettings } from './CallSettings';

const record: CallSettingsRecord = {
  incoming: {
    first_action: { show: 'caller', action: 'ring', ring_time: '15', to: 'phone', id: 'p1' },
    second_action: { action: 'forward', to: 'voicemail', id: '' },
    standard_action: { action: 'ring', ring_time: '20', to: 'all_internet' },
  },
  outgoing: { show: 'auto', callthru_pin: '1234' },
};

test('the document goes back as it came, but for what was changed in it', () => {
  const settings = CallSettings.deserialize(record);
  expect(settings.toJSON()).toEqual(record);
  settings.incoming.firstAction.ringTime = '30';
  // The untouched `id` must still be sent, though it is empty.
  Object.assign(settings.incoming.secondAction, { action: 'disconnect', to: '' });
  const { first_action } = record.incoming;
  expect(settings.toJSON().incoming).toEqual({
    ...record.incoming,
    first_action: { ...first_action, ring_time: '30' },
    second_action: { action: 'disconnect', to: '', id: '' },
  });
});

test('a document with a missing part is refused', () => {
  // The missing part is destructured while reading, which throws before any settings object
  // exists.
  expect(() => CallSettings.deserialize({ ...record, outgoing: undefined as never })).toThrow();
});
