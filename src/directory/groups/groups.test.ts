/*
 * Drives the models of the group screens against the started app, without drawing a screen.
 * openGroup signs in, creates a conversation and returns go, which navigates for real and wraps
 * the new active route, so a model under test gets its parameters and goes back as in the app.
 * Between them the tests check the group's data, the active route and the alerts or letters that
 * went out. Failures are forced by spies on the chat client.
 */
import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { getChatClient, getCoreClient } from '../../app/session/coreClient';
import type { Candidate } from '../../conversations/peopleSelector/Candidate';
import { Contact } from '../../people/contacts/Contact';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { navigateAction } from '../../shell/navigation/navigationActions';
import type { GivenParams } from '../../shell/navigation/RouteParams';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { getService, signIn, startApp, stopService } from '../../testing/app';
import { PersonDetailsScreenModel } from '../person/PersonDetailsScreenModel';
import { AddPeopleScreenModel } from './AddPeopleScreenModel';
import { GroupDetailsScreenModel } from './GroupDetailsScreenModel';
import { GroupMembersScreenModel } from './GroupMembersScreenModel';

/** Creates a group with these others, and yields ways to open its screens. */
async function openGroup(...others: string[]) {
  const stores = await startApp();
  await signIn('agent@example.com');
  const { conversationsStore, navigationStore, peopleStore } = stores;
  // Both stores must be loaded before member looks people up and a conversation is added.
  await when(() => peopleStore.isLoaded && conversationsStore.initiallyLoaded);
  const member = (id: string) => peopleStore.getPersonById(id);
  // The user, 'agent', counts as a member too: openGroup('amara', 'elif') makes a group of three.
  const conversation = await conversationsStore.initOutgoingConversation([...others, 'agent'].map(member));
  const go = (...[routeName, params]: Parameters<typeof navigateAction>) => {
    // The params come last, so a test can add to the default conversation or replace it.
    navigationStore.dispatch(navigateAction(routeName, { conversation, ...params }));
    return new ScreenNavigation<'conversation'>(navigationStore.getActiveRoute());
  };
  const chat = await getChatClient();
  return { ...stores, chat, conversation, go, member };
}

beforeEach(() => {
  // dialogs.alert is one mock shared by the tests, so calls left over from one would spoil the
  // next one's count. This clears the calls but keeps mocked behaviour.
  jest.clearAllMocks();
});

test('after a failure the group and the screen are unchanged', async () => {
  const { chat, conversation, go, member, navigationStore } = await openGroup('amara', 'elif');
  const details = new GroupDetailsScreenModel(go('GroupDetails'));
  const person = new PersonDetailsScreenModel(go('PersonDetails', { conversationPerson: member('amara') }));
  jest.spyOn(chat, 'changeOccupants').mockRejectedValue(new Error('Out of order'));
  jest.spyOn(chat, 'changeRoomName').mockRejectedValue(new Error('Out of order'));

  await person.onRemovePerson();
  expect(navigationStore.activeRouteName).toBe('PersonDetails');
  // Back on the details screen, so that the check of the active route below shows that a failed
  // leave doesn't navigate.
  navigationStore.goBackOrNavigateTo('GroupDetails');
  // The second call finds the user already gone from usersInGroup and returns early, so both
  // together raise one alert.
  await Promise.all([details.onConfirmLeaveConversationPress(), details.onConfirmLeaveConversationPress()]);
  details.onGroupTextChange('Bean counters');
  await details.changeGroupName();
  expect(navigationStore.activeRouteName).toBe('GroupDetails');
  expect(conversation.usersInGroup).toHaveLength(3);
  expect(conversation.isNameEmpty).toBe(true);
  expect(details.groupName).toBe('Bean counters');
  // One alert each for removing amara, for leaving and for renaming.
  await waitFor(() => expect(dialogs.alert.mock.calls).toEqual(Array(3).fill(['Error', 'Out of order'])));
});

test('a group’s new name is unfinished until it is saved', async () => {
  const { go } = await openGroup('amara', 'elif');
  const details = new GroupDetailsScreenModel(go('GroupDetails'));
  const close = details.show();
  expect(details.isUnfinished).toBe(false);
  details.onGroupTextChange('Bean counters');
  // The draft now differs from the saved name. After the rename both are equal, which makes
  // isUnfinished false again.
  expect(details.isUnfinished).toBe(true);
  await details.changeGroupName();
  expect(details.isUnfinished).toBe(false);
  close();
});

test('after a sign-out, changes that wait for a connection are dropped silently', async () => {
  const { go, userStore } = await openGroup('amara');
  const details = new GroupDetailsScreenModel(go('GroupDetails'));
  await stopService();
  // Not awaited yet: without the service both stay pending until the logout settles them.
  const changes = [details.changeGroupName(), details.onConfirmLeaveConversationPress()];
  await userStore.logout();
  await Promise.all(changes);
  // A timer runs after the promise callbacks that are already queued, so an alert raised late
  // would still be noticed below.
  await new Promise((resolve) => setTimeout(resolve));
  expect(dialogs.alert).not.toHaveBeenCalled();
});

test('removing, leaving and closing have their own names, and each leads to the right screen', async () => {
  const { conversation, go, member, navigationStore, userStore } = await openGroup('amara', 'elif');
  const actionFor = (params: Parameters<typeof navigateAction>[1]) =>
    new PersonDetailsScreenModel(go('PersonDetails', params)).groupAction;
  expect(actionFor({ conversationPerson: member('elif') })).toBe('remove');
  expect(actionFor({ isUserItself: true })).toBe('leave');
  expect(actionFor({ conversationPerson: member('noam') })).toBeUndefined();

  // Opened first, so that GroupMembers is the screen to return to after the removal.
  go('GroupMembers');
  const amara = new PersonDetailsScreenModel(go('PersonDetails', { conversationPerson: member('amara') }));
  await amara.onRemovePerson();
  expect(navigationStore.activeRouteName).toBe('GroupMembers');
  expect(actionFor({ conversationPerson: member('elif') })).toBe('remove');
  // With amara gone only elif would be left, so leaving turns into closing.
  expect(actionFor({ isUserItself: true })).toBe('close');
  conversation.getPersonByJid(userStore.jid)!.affiliation = 'member';
  // In a group of two, a user who is just a 'member' gets no action for themselves.
  expect(actionFor({ isUserItself: true })).toBeUndefined();

  // Here the removed jid is the user's own, so removeFromGroup heads for Conversations and not
  // just one screen back.
  await new GroupDetailsScreenModel(go('GroupDetails')).onConfirmLeaveConversationPress();
  expect(navigationStore.activeRouteName).toBe('Conversations');
});

test('an admin removes nobody from another team’s group', async () => {
  const { conversationsStore, navigationStore } = await startApp();
  await signIn('saga@example.com');
  await when(() => conversationsStore.renderedConversations.length > 0);
  const [conversation] = conversationsStore.renderedConversations;
  const actionFor = (params: GivenParams) => {
    navigationStore.dispatch(navigateAction('PersonDetails', { conversation, ...params }));
    return new PersonDetailsScreenModel(new ScreenNavigation(navigationStore.getActiveRoute())).groupAction;
  };
  // A person without a jid stays in the list, since the negation of undefined is true.
  const others = conversation!.people.map(({ data }) => data).filter(({ jid }) => !jid?.startsWith('saga'));
  expect(actionFor({ conversationPerson: others[0]! })).toBeUndefined();
  expect(actionFor({ isUserItself: true })).toBe('leave');
});

test('people are added by their chat addresses, after those without one were invited', async () => {
  const { chat, go, member, navigationStore } = await openGroup('amara');
  const members = new GroupMembersScreenModel(go('GroupMembers'));
  const { InviteService } = await getCoreClient();
  const invite = jest.spyOn(InviteService, 'sendConversationInvite');
  const change = jest.spyOn(chat, 'changeOccupants');
  const add = async (...people: Candidate[]) => {
    const screen = new AddPeopleScreenModel(go('AddPeople'));
    screen.selectedPeopleListChanged(people);
    // Called twice at once, as by a double tap. The counts below hold only if the second call adds
    // nothing.
    await Promise.all([screen.addPeople(), screen.addPeople()]);
    return screen;
  };

  await add(member('zoe'));
  expect(invite).not.toHaveBeenCalled();
  const typed = (email: string) => Contact.deserializeManuallyEnteredContact({ email });
  // Of these three, eve gets a letter and is then added along with elif, while the text that is no
  // address is skipped.
  await add(typed('no address'), typed('eve@cafe.example'), member('elif'));
  expect(getService().control.letters({ recipient: 'eve@cafe.example' })).toHaveLength(1);
  await add(typed('nor this'));
  // zoe made the first change, eve and elif together the second. 'nor this' leaves nobody to add,
  // so there is no third.
  expect(change).toHaveBeenCalledTimes(2);
  expect(navigationStore.activeRouteName).toBe('GroupMembers');
  const names = () => members.orderedPeopleList.map(({ data }) => data.name);
  await when(() => names().length === 5);
  expect(names()).toEqual([
    'Amara Okafor',
    'Elif Yıldız',
    'eve@cafe.example',
    'Mateo Rivera',
    'Zoé Marchand',
  ]);

  // Only the next change fails, and by then the invitation has been sent.
  change.mockRejectedValueOnce(new Error('Out of order'));
  const again = await add(typed('gus@cafe.example'));
  // The selection survives the failure and submitting is possible again, so the same screen can
  // retry.
  expect(again).toMatchObject({ submitInProgress: false, hasSelectedPeople: true });
  expect(navigationStore.activeRouteName).toBe('AddPeople');
  await again.addPeople();
  expect(navigationStore.activeRouteName).toBe('GroupMembers');
  // Still one letter after two attempts: the retry doesn't invite again.
  expect(getService().control.letters({ recipient: 'gus@cafe.example' })).toHaveLength(1);
});
