import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { actionSheet } from '../../platform/dialogs/__mocks__/actionSheet';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { navigateAction } from '../../shell/navigation/navigationActions';
import type { GivenParams } from '../../shell/navigation/RouteParams';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { getService, signIn, startApp } from '../../testing/app';
import { PeopleScreenModel } from '../people/PeopleScreenModel';
import { TeamListModel } from '../people/TeamListModel';
import { InvitePeopleScreenModel } from './InvitePeopleScreenModel';

async function openForm(params: GivenParams = {}) {
  const stores = await startApp();
  await signIn('admin@example.com');
  await when(() => stores.accountStore.teamId !== null);
  const { navigationStore } = stores;
  navigationStore.dispatch(navigateAction('People'));
  new PeopleScreenModel().show();
  const list = new TeamListModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  navigationStore.dispatch(navigateAction('InvitePeople', params));
  const form = new InvitePeopleScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  const type = (place: number, text: string) => form.onChangeText(form.fields[place]!.id, text);
  return { ...stores, form, list, type };
}

beforeEach(() => {
  jest.clearAllMocks();
});

test('the form gets a new field after each valid one, is sent once, and asks before it is discarded', async () => {
  const { form, list, navigationStore, type } = await openForm();
  type(0, 'ada@');
  expect(form).toMatchObject({ isValid: false, fields: [{ text: 'ada@' }] });
  form.onClosePress();
  expect(navigationStore.activeRouteName).toBe('People');

  navigationStore.dispatch(navigateAction('InvitePeople', {}));
  const again = new InvitePeopleScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  again.onChangeText(again.fields[0]!.id, 'ada@example.org');
  again.onChangeText(again.fields[1]!.id, 'bob@example.org ');
  expect(again.fields).toHaveLength(3);
  again.onChangeText(again.fields[0]!.id, '');
  expect(again.isValid).toBe(true);
  again.onClosePress();
  expect(again.exitModalDialogVisible).toBe(true);
  again.onExitWithInvitePress();
  await again.onSubmit();
  await when(() => !again.submitInProgress);
  expect(getService().control.letters({})).toMatchObject([{ recipient: 'bob@example.org' }]);
  expect(navigationStore.activeRouteName).toBe('People');

  await when(() => list.invitations.length > 0);
  const [invitation] = list.invitations;
  expect(invitation!.invitee.name).toBe('bob@example.org');
  list.showInvitationOptions(invitation!);
  actionSheet.show.mock.lastCall![1](0);
  await waitFor(() => expect(getService().control.letters({})).toHaveLength(2));
  // Another admin withdraws it as well.
  await (await getCoreClient()).InviteService.cancelInvite(invitation!.id);
  actionSheet.show.mock.lastCall![1](1);
  await when(() => list.invitations.length === 0);
});

test('invalid numbers are reported one by one, and the form stays when nobody was invited', async () => {
  const { form, navigationStore, type } = await openForm({ inviteBy: 'sms' });
  type(0, 'twelve');
  await form.onSubmit();
  expect(navigationStore.activeRouteName).toBe('InvitePeople');
  await waitFor(() =>
    expect(dialogs.alert.mock.calls).toEqual([
      ['Error', '“twelve” is no phone number.'],
      ['Error', 'Invites were not sent. Please try again.'],
    ]),
  );
  type(1, '070-174 06 99');
  await form.onSubmit();
  expect(getService().control.letters({})).toMatchObject([{ recipient: '+46701740699' }]);
  expect(navigationStore.activeRouteName).toBe('People');
});

test('recommending the service to friends doesn’t add them to the team', async () => {
  const { form, type } = await openForm({ inviteMode: 'refer' });
  const { InviteService } = await getCoreClient();
  const invite = jest.spyOn(InviteService, 'sendInvite');
  type(0, 'ada@example.org');
  await form.onSubmit();
  expect(invite).not.toHaveBeenCalled();
  expect(getService().control.letters({})).toMatchObject([{ recipient: 'ada@example.org' }]);
});

test.each([
  ['sendInvite', 'invite'],
  ['referFriends', 'refer'],
] as const)('whoever signs in next hears nothing of the invitations: %s', async (request, inviteMode) => {
  const { form, notificationsStore, type, userStore } = await openForm({ inviteMode });
  const { InviteService } = await getCoreClient();
  type(0, 'ada@example.org');
  jest.spyOn(InviteService, request as 'sendInvite').mockImplementation(async () => {
    await userStore.logout();
    return [{ status: 'sent' }];
  });
  await form.onSubmit();
  expect(notificationsStore.pendingNotifications).toEqual([]);
});
