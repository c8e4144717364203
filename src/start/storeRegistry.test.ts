import { readdirSync, readFileSync } from 'node:fs';
import { waitFor } from '@testing-library/react-native';
import { isObservableMap, runInAction } from 'mobx';
import { Emitter } from '../../core-client/src/emitter';
import { fill, Model, savedFieldsOf, toText } from '../app/state/model';
import { Store } from '../app/stores/Store';
import { StorePart } from '../app/stores/StorePart';
import { startApp } from '../testing/app';

/** What stays when somebody signs out, by its whole path or by its name alone. */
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
  'contactsStore.sync.deviceId',
  'notificationsStore.pushNotificationDeviceId',
  'notificationsStore.pushNotificationToken',
  // Each user's differ from the last one's.
  'uniqueLocalId',
  'countNumber',
  'reloadedAt',
  // Screens take themselves out, and so does what is under way.
  'screens',
  'views',
  'disposers',
  'unanswered',
  'waiting',
  'ofOne',
];

interface Field {
  path: string;
  holder: Model & Record<string, unknown>;
  name: string;
  initial: string;
}

/** Has every member, which can be called, too. */
const anything: object = new Proxy(() => {}, { get: () => anything, apply: () => anything });

const sources = readdirSync('src', { recursive: true, encoding: 'utf8' })
  .filter((name) => name.endsWith('.ts'))
  .map((name) => readFileSync(`src/${name}`, 'utf8'));

/** A field without an initial value exists only once it is set, so the source tells of it. */
function namesOfFields({ name }: { name: string }): string[] {
  const declaration = new RegExp(`^(export )?(abstract )?class ${name}\\b[^]*?^}`, 'm');
  const [body = ''] = sources.flatMap((source) => declaration.exec(source)?.[0] ?? []);
  const fields = body.matchAll(
    /^ {2}(?:@.* (?=accessor))?(?:(?:private|protected|override|readonly|accessor) )*(\w+)[?!]?(?:: | = )/gm,
  );
  return Array.from(fields, ([, field]) => field!);
}

/** What a store keeps, and each of its parts. */
function fieldsOf(place: string, holder: unknown): Field[] {
  if (!(holder instanceof Store || holder instanceof StorePart)) {
    return [];
  }
  const names: string[] = [];
  for (
    let type = holder.constructor;
    type !== Store && type !== StorePart;
    type = Object.getPrototypeOf(type)
  ) {
    names.push(...namesOfFields(type));
  }
  const model = holder as unknown as Field['holder'];
  return names.flatMap((name) => {
    const path = `${place}.${name}`;
    const field = { path, holder: model, name, initial: textOf(model[name]) };
    const doesStay = [place, path, name].some((one) => STAYS.includes(one));
    return doesStay ? [] : [field, ...fieldsOf(path, model[name])];
  });
}

function isCollection(value: unknown): value is Map<unknown, unknown> | Set<unknown> {
  return value instanceof Map || value instanceof Set || isObservableMap(value);
}

function textOf(value: unknown): string {
  if (isCollection(value)) {
    return String(value.size);
  }
  const isKnown = !value || typeof value !== 'object' || Array.isArray(value) || value instanceof Model;
  return isKnown ? toText(value) : '';
}

/** Gives the field another value than its first one. */
function use({ holder, name }: Field): void {
  const value = holder[name];
  const shape = savedFieldsOf(holder).find((field) => field.name === name)?.kind.shape ?? 'plain';
  if (shape !== 'plain') {
    fill(holder, { [name]: { time: 1, model: {}, list: [{}], map: { x: {} } }[shape] });
  } else if (typeof value === 'boolean') {
    holder[name] = !value;
  } else if (typeof value === 'number') {
    holder[name] = value + 1;
  } else if (typeof value === 'string' || value == null) {
    holder[name] = 'x';
  } else if (Array.isArray(value)) {
    holder[name] = ['x'];
  } else if (isCollection(value)) {
    runInAction(() => ('add' in value ? value.add(anything) : value.set('x', anything)));
  }
}

test('whoever signs out leaves nothing in the stores to the next user', async () => {
  const stores = await startApp();
  const fields = Object.entries(stores).flatMap(([place, store]) => fieldsOf(place, store));
  fields.forEach(use);
  await stores.userStore.logout();
  const left = fields.filter(({ holder, name, initial }) => textOf(holder[name]) !== initial);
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
