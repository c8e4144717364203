/*
 * Tests the model behind the screen for new conversations within the whole started app, with the
 * dialogs mocked. openScreen signs in, waits for the stores, opens the screen and hands out the
 * model with some helpers. Each test then chooses people, starts the creation and judges by the
 * active route, the stores and the alerts.
 */
import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { Contact } from '../../people/contacts/Contact';
import { Csg } from '../../people/groups/Csg';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { getService, signIn, signInElsewhere, startApp } from '../../testing/app';
import type { Candidate } from '../peopleSelector/Candidate';
import { CreateConversationModel } from './CreateConversationModel';

async function openScreen() {
  const stores = await startApp();
  await signIn('agent@example.com');
  // People are looked up in the store by id, and conversations are counted, so both must be loaded
  // before a test begins.
  await when(() => stores.peopleStore.isLoaded && stores.conversationsStore.initiallyLoaded);
  const { conversationsStore, navigationStore, peopleStore } = stores;
  navigationStore.dispatch(navigateAction('CreateConversation', { conversationMode: 'NEW_CHAT' }));
  // The model is given the active route, so the navigation above has to come first.
  const creation = new CreateConversationModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  creation.show();
  const member = (id: string) => peopleStore.getPersonById(id);
  const choose = (...people: Candidate[]) => creation.selectedPeopleListChanged(people);
  /** The other members of the conversation that is open now. */
  const opened = async () => {
    const { params, routeName } = navigationStore.getActiveRoute();
    // On any other screen this yields no jid, and the refresh below is skipped.
    const { jid, isGroup } = (routeName === 'Conversation' && params?.conversation) || {};
    if (jid && isGroup) {
      await conversationsStore.refreshGroupConversationPeople(jid.bare);
    }
    // Sorted, so that the order of members doesn't matter. Capitals come before small letters,
    // which is why an e-mail address stands last in the expected lists.
    return params?.conversation?.people.map(({ data }) => data.name).sort();
  };
  return { ...stores, creation, member, choose, opened };
}

beforeEach(() => {
  // Forgets the calls of earlier tests, since one test counts the alerts exactly.
  jest.clearAllMocks();
});

const typed = (email: string) => Contact.deserializeManuallyEnteredContact({ email });

test('one chosen person is written to in the existing chat, or after an invitation', async () => {
  const { creation, member, choose, opened, conversationsStore } = await openScreen();
  choose(member('amara'));
  await creation.createConversation();
  expect(await opened()).toEqual(['Amara Okafor']);
  const amara = conversationsStore.getConversationByJid(member('amara').jid);
  expect(amara?.isNew).toBe(false);

  // The same model is used for a second creation, so its progress flag is put back by hand.
  creation.creatingConvInProgress = false;
  choose(typed('eve@cafe.example'));
  // Two calls at once, as after a double tap, may send only one letter.
  await Promise.all([creation.createConversation(), creation.createConversation()]);
  expect(await opened()).toEqual(['eve@cafe.example']);
  expect(getService().control.letters({ recipient: 'eve@cafe.example' })).toHaveLength(1);
});

test('a new group has the chosen people, except those whose invitation fails', async () => {
  const { creation, conversationPeopleStore, member, choose, opened } = await openScreen();
  const participantJid = 'c-sandell@customers.kalvora.example';
  await conversationPeopleStore.getConversationPeopleDetailsByJid([participantJid]);
  const customer = Object.assign(typed('no address'), { participantJid });
  // Makes sure of the setup: the details loaded above must have given this contact a person,
  // although its e-mail is no address.
  expect(customer.conversationPerson).toBeTruthy();
  choose(member('amara'), typed('eve@cafe.example'), customer, member('agent'));
  await creation.createConversation();
  // Four were chosen and three names are expected. The one left out causes a single alert and
  // doesn't stop the creation.
  expect(await opened()).toEqual(['Amara Okafor', 'Mateo Rivera', 'eve@cafe.example']);
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalledTimes(1));
});

test('a group without any other member is not opened, and the selection stays', async () => {
  const { creation, choose, conversationsStore, navigationStore } = await openScreen();
  const { size } = conversationsStore.conversations;
  choose(typed('no address'), typed('nor this'));
  await creation.createConversation();
  expect(navigationStore.getActiveRouteName()).toBe('CreateConversation');
  expect(creation).toMatchObject({ creatingConvInProgress: false, hasSelectedPeople: true });
  // The number of conversations must return to what it was before. It is waited for, as this may
  // happen after createConversation has ended.
  await when(() => conversationsStore.conversations.size === size);
});

test('a customer-service group starts a conversation with its other members, and the selection stays', async () => {
  const { creation, member, choose, opened, callsStore, csgStore } = await openScreen();
  choose(member('amara'));
  // The user is the only member of this group, so there is nobody to talk to, and neither mode may
  // start a call.
  const user = { user_jid: member('agent').jid! };
  for (const conversationMode of ['NEW_CALL', 'NEW_CHAT']) {
    creation.navigation.setParams({ conversationMode });
    await creation.csgSelected(Object.assign(new Csg(), { membersList: [user] }));
    expect(creation).toMatchObject({ creatingConvInProgress: false, selectedUsers: [member('amara')] });
    expect(callsStore.calls.size).toBe(0);
  }

  // The user's groups may arrive later than the data that openScreen waits for.
  await when(() => csgStore.myCsgs.length > 0);
  const [csg] = csgStore.myCsgs;
  await creation.csgSelected(csg!);
  expect(await opened()).toEqual(csg!.people.map(({ name }) => name).sort());
  expect(creation.selectedUsers).toEqual([member('amara')]);
});

test.each(['NEW_CHAT', 'NEW_CALL'])(
  'race: a new group (%s) that the user calls off while it is created is in nobody’s list, and nobody is called',
  async (conversationMode) => {
    const { creation, member, choose, callsStore, conversationsStore } = await openScreen();
    creation.navigation.setParams({ conversationMode });
    // A second client, signed in as one of the chosen people, shows whether the group has reached
    // her list too.
    const amara = await (await signInElsewhere('amara@example.com')).XMPP.getClient();
    const countListed = async () => [
      conversationsStore.renderedConversations.length,
      (await amara.getMergeViews({})).items.length,
    ];
    const before = await countListed();
    choose(member('amara'), member('noam'));
    // Not awaited yet, so that goBack runs while the creation is still under way.
    const creating = creation.createConversation();
    creation.goBack();
    await creating;
    // Both lists must be as long as before the creation, the user's and hers. The check is
    // repeated because the removal may take a moment to reach them.
    await waitFor(async () => expect(await countListed()).toEqual(before));
    expect(callsStore.calls.size).toBe(0);
  },
);

test('a group that the service refuses shows an alert and can be retried', async () => {
  const { creation, member, choose, conversationsStore, navigationStore } = await openScreen();
  // Only the creation of the group is made to fail; everything before it runs as usual.
  jest.spyOn(conversationsStore, 'initOutgoingConversation').mockRejectedValue(new Error('No more rooms'));
  choose(member('amara'), member('noam'));
  await creation.createConversation();
  expect(navigationStore.getActiveRouteName()).toBe('CreateConversation');
  // With the flag cleared and the screen still open, the user can try again.
  expect(creation.creatingConvInProgress).toBe(false);
  await waitFor(() => expect(dialogs.alert).toHaveBeenLastCalledWith('Error', 'No more rooms'));
});
