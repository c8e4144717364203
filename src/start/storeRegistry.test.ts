import { readFileSync } from 'node:fs';
import { waitFor } from '@testing-library/react-native';
import { Emitter } from '../../core-client/src/emitter';
import { fill, savedFieldsOf, toText } from '../app/state/model';
import { Store } from '../app/stores/Store';
import { startApp } from '../testing/app';

/** What stays when somebody signs out. */
const STAYS = [
  // It is loaded anew with the next user, or counts for the phone.
  'appViewSettingsStore',
  // It is the same for everybody.
  'locationStore',
  // It has the screens of signed-out users.
  'navigationStore',
  // It waits for the same user.
  'unsentStore',
  // They belong to the phone.
  'callsStore.defaultCallMode',
  'notificationsStore.pushNotificationDeviceId',
  'notificationsStore.pushNotificationToken',
];

interface Field {
  path: string;
  store: Store & Record<string, unknown>;
  name: string;
  initial: string;
}

function fieldsOf(place: string, store: unknown): Field[] {
  if (!(store instanceof Store)) {
    return [];
  }
  const fields: Field[] = [];
  for (
    let proto = Object.getPrototypeOf(store);
    proto !== Object.prototype;
    proto = Object.getPrototypeOf(proto)
  ) {
    for (const [name, { get, set }] of Object.entries(Object.getOwnPropertyDescriptors(proto))) {
      const path = `${place}.${name}`;
      if (get && set && !STAYS.includes(place) && !STAYS.includes(path)) {
        fields.push({ path, store: store as Field['store'], name, initial: toText(get.call(store)) });
      }
    }
  }
  return fields;
}

/** Gives the field another value than its first one. */
function use({ store, name }: Field): void {
  const value = store[name];
  const shape = savedFieldsOf(store).find((field) => field.name === name)?.kind.shape ?? 'plain';
  if (shape !== 'plain') {
    fill(store, { [name]: { time: 1, model: {}, list: [{}], map: { x: {} } }[shape] });
  } else if (typeof value === 'boolean') {
    store[name] = !value;
  } else if (typeof value === 'number') {
    store[name] = value + 1;
  } else if (typeof value === 'string' || value == null) {
    store[name] = 'x';
  } else if (Array.isArray(value)) {
    store[name] = ['x'];
  }
}

test('whoever signs out leaves nothing in the stores to the next user', async () => {
  const stores = await startApp();
  const fields = Object.entries(stores).flatMap(([place, store]) => fieldsOf(place, store));
  fields.forEach(use);
  await stores.userStore.logout();
  const left = fields.filter(({ store, name, initial }) => toText(store[name]) !== initial);
  expect(left.map(({ path }) => path)).toEqual([]);
});

test('somebody follows each event of the chat', async () => {
  const follow = jest.spyOn(Emitter.prototype, 'on');
  await startApp();
  // Types have no list at runtime.
  const contract = readFileSync('core-client/src/contract/events.ts', 'utf8');
  const [events = ''] = /interface ChatEvents {[^}]*/.exec(contract) ?? [];
  const names = Array.from(events.matchAll(/^ {2}'?([\w:-]+)'?: \[/gm), ([, name]) => name);
  expect(names).toContain('presence');
  await waitFor(() => {
    const followed = follow.mock.calls.map(([name]) => name as string);
    expect(names.filter((name) => !followed.includes(name!))).toEqual([]);
  });
});
