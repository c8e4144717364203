/*
 * Tests the details of a person in a started app, through the model and without rendering the
 * screen. `openApp` fills the phone's address book, signs in and waits until team, conversations
 * and contacts are there; its `open` then navigates and makes the model. The tests look at the
 * merged details, the active route, the alerts and the letters sent.
 */
import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { getCoreClient } from '../../app/session/coreClient';
import { setPhoneContacts } from '../../platform/contacts/__mocks__/phoneContacts';
import { permissionsToGrant } from '../../platform/device/__mocks__/permissions';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { navigateAction } from '../../shell/navigation/navigationActions';
import type { GivenParams } from '../../shell/navigation/RouteParams';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { getService, signIn, startApp } from '../../testing/app';
import { PersonDetailsScreenModel } from './PersonDetailsScreenModel';

const entry = (identifier: string, displayName: string, numbers: string[], addresses: string[] = []) => ({
  identifier,
  displayName,
  organizationName: 'Harbour Beans',
  phoneNumbers: numbers.map((value) => ({ label: 'mobile', value })),
  emailAddresses: addresses.map((value) => ({ label: 'home', value })),
});

async function openApp() {
  permissionsToGrant.add('READ_CONTACTS');
  setPhoneContacts([
    entry(
      'roaster',
      'The roaster',
      ['+46 70 174 06 07', '08-1'],
      ['amara@example.com', 'Amara@home.example'],
    ),
    entry('eve', 'Eve', [], ['eve@cafe.example']),
    entry('mute', 'Mute', []),
    { identifier: 'nameless', phoneNumbers: [{ label: 'work', value: '08-2' }] },
  ]);
  const stores = await startApp();
  await signIn('agent@example.com');
  const { contactsStore, conversationsStore, navigationStore, peopleStore } = stores;
  await when(() => peopleStore.isLoaded && conversationsStore.initiallyLoaded);
  await contactsStore.getContacts({ manualContactSync: true });
  await when(() => contactsStore.state === 'GATHERED_AND_SYNCED');
  const open = (params: GivenParams) => {
    navigationStore.dispatch(navigateAction('PersonDetails', params));
    // The route must be dispatched first, as the model gets its params from the active route. No
    // screen is mounted, so `show` is called by hand.
    const details = new PersonDetailsScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
    details.show();
    return details;
  };
  return { ...stores, open, contact: (id: string) => contactsStore.getContactByMobileId(id)! };
}

// Forgets recorded calls but keeps the mocks' implementations; the alerts are compared as a full
// list below.
beforeEach(() => {
  jest.clearAllMocks();
});

test('duplicate: a colleague’s details are merged with those of the address book, each entry once', async () => {
  const { open, peopleStore, contact } = await openApp();
  // The colleague's own address comes first and keeps its empty label, so the equal one from the
  // address book, labelled 'home', is dropped. '+46 70 174 06 07' is expected once and without its
  // spaces.
  const amara = open({ conversationPerson: peopleStore.getPersonById('amara') });
  expect(amara.userDetailsToRender).toMatchObject({
    role: 'Regular',
    position: 'Head of roasting',
    companyName: 'Harbour Beans',
    emails: [
      { label: '', email: 'amara@example.com' },
      { label: 'Private', email: 'Amara@home.example' },
    ],
    phones: [
      { label: 'Mobile', number: '+46701740607' },
      { label: 'Mobile', number: '08-1' },
    ],
  });
  // 'mute' has neither a number nor an address, so there is no way to reach them; 'nameless' is
  // listed under its number.
  expect(open({ contact: contact('mute') })).toMatchObject({ canBeChatted: false, canBeCalled: false });
  expect(open({ contact: contact('nameless') }).name).toBe('08-2');
});

test('a chat is opened once, after an invitation if necessary, and not over another screen', async () => {
  const { contact, navigationStore, open } = await openApp();
  const eve = open({ contact: contact('eve') });
  const { InviteService } = await getCoreClient();
  // Fails just the first request; the presses further down reach the original method.
  jest.spyOn(InviteService, 'sendConversationInvite').mockRejectedValueOnce({});
  await eve.onChatClick();
  const failure = 'There was an error during creating a new conversation. Please try again.';
  await waitFor(() => expect(dialogs.alert.mock.calls).toEqual([['Error', failure]]));

  // Not awaited yet: the other screen has to open while the conversation is being created, so that
  // the model finds itself no longer on top.
  const opening = eve.onChatClick();
  navigationStore.dispatch(navigateAction('EditPersonDetails'));
  await opening;
  expect(eve.creatingConvInProgress).toBe(false);
  expect(navigationStore.activeRouteName).toBe('EditPersonDetails');

  navigationStore.goBackOrNavigateTo('PersonDetails');
  const letters = () => getService().control.letters({ recipient: 'eve@cafe.example' }).length;
  const before = letters();
  // The second press finds `creatingConvInProgress` already set, because the first sets it before
  // its first await. Hence one letter more than before, not two.
  await Promise.all([eve.onChatClick(), eve.onChatClick()]);
  expect(navigationStore.activeRouteName).toBe('Conversation');
  // Plays the end of the screen transition, which the model waits for before it clears the flag.
  EventBus.emit(appEventNames.TRANSITION_END);
  expect(eve.creatingConvInProgress).toBe(false);
  expect(letters()).toBe(before + 1);
});
