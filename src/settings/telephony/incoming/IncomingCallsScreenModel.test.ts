/*
 * Runs the model of the incoming calls settings inside a started app and checks what reaches the
 * service. A test opens a picker through the model, answers it with `pick`, and then compares the
 * model's labels with `readSaved`, which asks through a second session. Failed requests are
 * simulated by letting a single client call reject. The order matters: `pick` works on the active
 * route, so the picker must have been opened before it.
 */
import type { CallSettings } from 'core-client';
import { when } from 'mobx';
import { getCoreClient } from '../../../app/session/coreClient';
import { navigateAction } from '../../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../../shell/navigation/ScreenNavigation';
import type { StoreRegistry } from '../../../start/storeRegistry';
import { signIn, signInElsewhere, startApp } from '../../../testing/app';
import { IncomingCallsScreenModel } from './IncomingCallsScreenModel';

/**
 * The model's methods start a save without returning its promise, so there is nothing to await.
 * These 20 ms give it time to finish.
 */
const nextTurn = () => new Promise((resolve) => setTimeout(resolve, 20));

let stores: StoreRegistry;
/**
 * `open` replaces the model and its `close` together, so `close` belongs to the model opened last.
 */
let calls: IncomingCallsScreenModel;
let close: () => void;
/** What the service has, as another device of the user sees it. */
let readSaved: () => Promise<CallSettings['incoming']>;

/**
 * The route has to be active before the model is made, because the model's navigation is built
 * from it.
 */
async function open(): Promise<void> {
  const { navigationStore } = stores;
  navigationStore.dispatch(navigateAction('IncomingCallsSettings'));
  calls = new IncomingCallsScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  close = calls.show();
  await when(() => calls.loadState === 'LOADED');
}

/** As a press on the picker's row does. */
async function pick(value: string): Promise<void> {
  // The model watches this same options object, so setting the value is what makes the choice.
  // Going back only closes the picker.
  const { key, params } = stores.navigationStore.getActiveRoute();
  params!.selectSimpleOptions!.selectedValue = value;
  stores.navigationStore.dispatch({ type: 'BACK', key });
  await nextTurn();
}

beforeEach(async () => {
  stores = await startApp();
  await signIn('agent@example.com');
  await when(() => stores.peopleStore.isLoaded);
  // A session of its own reads from the service, so a check cannot be met by values that only the
  // app's stores hold.
  const other = await signInElsewhere('agent@example.com');
  readSaved = async () => (await other.User.getUserCallSettingsData('agent')).incoming;
  await open();
});

test('a destination is sent with its person, and until then holds up nothing else', async () => {
  const before = await readSaved();
  calls.chooseTarget('firstAction');
  await pick('user');
  expect(calls).toMatchObject({ isRingTimeOffered: false });
  expect(calls.targetLabel('firstAction')).toBe('Forward calls to a user');
  expect(calls.idLabel('firstAction')).toBe('');

  // The first destination still lacks its person, so this save may change `standard_action` only
  // and must leave `first_action` as it was.
  calls.handleChangeCallsAsWebCalls();
  await nextTurn();
  expect(await readSaved()).toEqual({
    ...before,
    standard_action: { ...before.standard_action, to: 'internet_internet' },
  });

  calls.chooseId('firstAction');
  await pick('amara');
  expect(calls.idLabel('firstAction')).toBe('Amara Okafor');
  // Opening a picker is no choice.
  calls.chooseTarget('firstAction');
  // The second press turns the switch back. `standard_action` then equals `before` again, and the
  // person is the only difference left.
  calls.handleChangeCallsAsWebCalls();
  await nextTurn();
  expect(await readSaved()).toEqual({
    ...before,
    first_action: { ...before.first_action, action: 'forward', to: 'user', id: 'amara' },
  });
});

// The model and the service name the two sections differently, so each case gives both names.
test.each([
  ['firstAction', 'first_action'],
  ['secondAction', 'second_action'],
] as const)('a number typed as %s is sent when its field is left, or the screen', async (section, record) => {
  const target = async () => (await readSaved())[record];
  const before = await target();
  calls.chooseTarget(section);
  await pick('phnum');
  calls.typeId(section, '+4670174060');
  await nextTurn();
  expect(await target()).toEqual(before);
  calls.onIdTyped(section);
  await nextTurn();
  expect(await target()).toEqual({ ...before, action: 'forward', to: 'phnum', id: '+4670174060' });
  // One digit longer than the saved number, so that the typed text and the saved one can be told
  // apart.
  calls.typeId(section, '+46701740607');
  const { User } = await getCoreClient();
  // Only the next save fails. The text has to stay in the field, and the save that `close` starts
  // goes through.
  jest.spyOn(User, 'setUserCallSettingsData').mockRejectedValueOnce(new Error('No answer'));
  calls.onIdTyped(section);
  await nextTurn();
  expect(calls.destinationOf(section)).toEqual({ to: 'phnum', id: '+46701740607' });
  expect(await target()).toMatchObject({ id: '+4670174060' });
  close();
  await nextTurn();
  expect(await target()).toMatchObject({ id: '+46701740607' });
});

// For `voicemail` the label returns to the saved destination. For a person, the entry without an
// id comes back; as it is empty again, picking `amara` a second time is a change that the picker's
// reaction notices.
test('a destination that could not be saved goes back, and can be picked again', async () => {
  const { User } = await getCoreClient();
  const before = calls.targetLabel('firstAction');
  const pickPerson = async () => {
    calls.chooseId('firstAction');
    await pick('amara');
  };
  jest.spyOn(User, 'setUserCallSettingsData').mockRejectedValueOnce(new Error('No answer'));
  calls.chooseTarget('firstAction');
  await pick('voicemail');
  expect(calls.targetLabel('firstAction')).toBe(before);
  calls.chooseTarget('firstAction');
  await pick('voicemail');
  expect((await readSaved()).first_action.to).toBe('voicemail');

  calls.chooseTarget('firstAction');
  await pick('user');
  jest.spyOn(User, 'setUserCallSettingsData').mockRejectedValueOnce(new Error('No answer'));
  await pickPerson();
  expect(calls.idLabel('firstAction')).toBe('');
  await pickPerson();
  expect((await readSaved()).first_action.id).toBe('amara');
});

test('a change over settings that could not be loaded keeps what was set elsewhere', async () => {
  const { User } = await getCoreClient();
  const data = await User.getUserCallSettingsData('agent');
  // Saved past the model, whose settings from `open` are now out of date.
  data.incoming.first_action.ring_time = '9';
  await User.setUserCallSettingsData({ data, userId: 'agent' });
  jest.spyOn(User, 'getUserCallSettingsData').mockRejectedValueOnce(new Error('No answer'));
  close();
  calls.show();
  await when(() => calls.loadState === 'ERROR');
  calls.handleChangeCallsAsWebCalls();
  await nextTurn();
  // The switch went from on to off, so it still knew the earlier load. The ring time of 9 shows
  // that the change was not sent over that old copy.
  expect(await readSaved()).toMatchObject({
    first_action: { ring_time: '9' },
    standard_action: { to: 'internet_internet' },
  });
});

test('calls that end when nobody answers need no destination', async () => {
  const { User } = await getCoreClient();
  const data = await User.getUserCallSettingsData('agent');
  // The pickers never produce `ring` with an empty `to`, so it is written to the service directly
  // and the model is opened again to load it.
  data.incoming.second_action = { action: 'ring', to: '', id: '' };
  await User.setUserCallSettingsData({ data, userId: 'agent' });
  await open();
  expect(calls.targetLabel('secondAction')).toBe('Disconnect');
  calls.chooseRingTime();
  await pick('12');
  expect(await readSaved()).toMatchObject({
    first_action: { ring_time: '12' },
    second_action: { action: 'ring', to: '', id: '' },
  });

  // Voicemail has to come first: the picker already stands on `disconnect`, and picking the value
  // it has would not count as a choice.
  calls.chooseTarget('secondAction');
  await pick('voicemail');
  calls.chooseTarget('secondAction');
  await pick('disconnect');
  expect((await readSaved()).second_action).toEqual({ action: 'disconnect', to: '', id: '' });
});
