import { act, fireEvent, screen } from '@testing-library/react-native';
import type { Segment } from 'core-client';
import { when } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Platform } from 'react-native';
import { Country } from '../app/location/Country';
import { SpokenLanguage } from '../app/location/SpokenLanguage';
import { Timezone } from '../app/location/Timezone';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import { SmsSettings } from '../conversations/conversation/SmsSettings';
import { LabelType } from '../inbox/labels/LabelType';
import { XmppNotification } from '../notifications/feed/XmppNotification';
import { UserPhone } from '../people/phones/UserPhone';
import { SelectSimpleOptions } from '../settings/pickers/SelectSimpleOptions';
import { AppNavigator } from '../shell/navigation/AppNavigator';
import { fromOutsideAction, navigateAction, resetAction } from '../shell/navigation/navigationActions';
import type { NeededParams, Route, Routes } from '../shell/navigation/Route';
import { getService, signIn, startApp } from '../testing/app';
import { draw, see } from '../testing/draw';
import { ConversationSegment } from '../timeline/ConversationSegment';
import { type RouteName, routes } from './routes';
import type { StoreRegistry } from './storeRegistry';

jest.mock('react-native-webview', () => ({ WebView: 'WebView' }));

// These tests run twice: with the views of an iPhone, and with those of an Android phone.

const AGENT = 'agent@example.com';
const App = observer(() => {
  const { navigationState, dispatch } = StoreAwareModel.stores.navigationStore;
  return <AppNavigator routes={routes} navigationState={navigationState} dispatch={dispatch} />;
});

/** A text that was begun there is kept as a draft. */
const WITH_DRAFT: readonly RouteName[] = ['Conversation', 'CSGConversation', 'SubConversation'];

/** Whether a notification that is tapped takes away what the user is writing there. */
async function losesText(name: RouteName, { navigationStore }: StoreRegistry): Promise<boolean> {
  const { part, signedOut }: Route = (routes as Routes)[name];
  const field = screen.root!.queryAll(
    ({ type, props }) => type === 'TextInput' && props.editable !== false && props.returnKeyType !== 'search',
  )[0];
  if (!field || part === 'signIn' || signedOut || WITH_DRAFT.includes(name)) {
    return false;
  }
  await fireEvent.changeText(field, 'half a word');
  await act(() => void navigationStore.dispatch(fromOutsideAction(navigateAction('Notifications'))));
  return !navigationStore.isRouteInStack(name);
}

const pass = (duration: number) => act(() => new Promise((resolve) => setTimeout(resolve, duration)));

/** Waits for data from the service. */
async function find<Found>(look: () => Found | undefined): Promise<Found> {
  await when(() => !!look());
  return look()!;
}

/** Finds parameters for all routes in the sample company. */
async function findParams(stores: StoreRegistry): Promise<NeededParams> {
  const { conversationsStore, csgConversationsStore, csgStore, participantsStore } = stores;
  const groups = () => [...conversationsStore.conversations.values()].filter(({ isGroup }) => isGroup);
  const segment = { id: '1', type: 'day', start_date: '2026-01-05', end_date: '2026-01-06' } as Segment;
  return {
    conversation: await find(() => groups()[0]),
    subConversation: await find(() => groups().flatMap(({ subConversations }) => subConversations)[0]),
    csgConversation: await find(() => [...csgConversationsStore.conversations.values()][0]),
    participant: await find(() => [...participantsStore.participants.values()][0]),
    csg: await find(() => csgStore.myCsgs[0]),
    callId: 'over',
    conversationRedirectData: { type: 'group' },
    country: new Country(),
    editedPhone: new UserPhone(),
    event: {},
    labelType: new LabelType(),
    language: new SpokenLanguage(),
    phone: new UserPhone(),
    segment: new ConversationSegment(segment),
    selectSimpleOptions: new SelectSimpleOptions(),
    smsSettings: new SmsSettings(),
    timezone: new Timezone(),
    notification: XmppNotification.deserialize({ id: '1', data: { 'notif-type': 'news' } } as never)!,
  };
}

beforeEach(() => {
  jest.spyOn(Platform, 'Version', 'get').mockReturnValue(35);
  // The lists warn that they have no layout.
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});

test('every screen can be drawn', async () => {
  const stores = await startApp();
  await signIn(AGENT);
  const params = await findParams(stores);
  const faults: string[] = [];
  let drawn: RouteName = 'Initial';
  jest
    .spyOn(console, 'error')
    .mockImplementation((...said) => void faults.push(`${drawn}: ${said.join(' ')}`));
  await draw(<App />);
  for (const name of Object.keys(routes) as RouteName[]) {
    drawn = name;
    const { needs = [] }: Pick<Route, 'needs'> = (routes as Routes)[name];
    const given = Object.fromEntries(needs.map((need) => [need, params[need]]));
    await act(() => void stores.navigationStore.dispatch(resetAction(navigateAction(name, given as never))));
    await pass(10);
    if (await losesText(name, stores)) {
      faults.push(`${name} loses what is entered there: its model has to name it`);
    }
  }
  expect(faults).toEqual([]);
}, 120_000);

test('an incoming call can be answered while a dialog is open', async () => {
  const { callsStore, conversationsStore, navigationStore } = await startApp();
  await signIn(AGENT);
  const conversation = await find(() =>
    [...conversationsStore.conversations.values()].find(
      ({ isGroup, name }) => !isGroup && name === 'Ingrid Dahl',
    ),
  );
  await draw(<App />);
  await act(() => void navigationStore.dispatch(navigateAction('Conversation', { conversation })));
  await see();
  await fireEvent.press(screen.getByRole('button', { name: 'Call' }));
  const dialogs = () => screen.root!.queryAll(({ type }) => type === 'Modal');
  expect(dialogs()).toHaveLength(1);

  await act(async () => {
    getService().control.phoneCalls({ from: '+46701740691', to: '+46846500430' });
    const callId = await find(() => [...callsStore.calls.keys()][0]);
    navigationStore.dispatch(navigateAction('Call', { callId }));
  });
  await pass(10);
  screen.getByRole('button', { name: 'Answer' });
  expect(dialogs()).toEqual([]);
});
