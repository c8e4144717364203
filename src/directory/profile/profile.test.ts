/*
 * Runs the profile's models against a started app with a signed-in user, without rendering a
 * screen. `openForm` gives each test a fresh form together with the stores, and the tests then
 * call the models' handlers as the components would. Results are read back from the form, the user
 * store and the mocks of dialogs, action sheet, photo picker and permissions.
 */
import { waitFor } from '@testing-library/react-native';
import { getCoreClient } from '../../app/session/coreClient';
import { UserPhone } from '../../people/phones/UserPhone';
import { permissionsToGrant } from '../../platform/device/__mocks__/permissions';
import { actionSheet } from '../../platform/dialogs/__mocks__/actionSheet';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { photoPicker } from '../../platform/media/__mocks__/photoPicker';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { signIn, startApp } from '../../testing/app';
import { ChoosePhoneLabelScreenModel } from './ChoosePhoneLabelScreenModel';
import { EditPersonDetailsScreenModel } from './EditPersonDetailsScreenModel';

async function openForm() {
  const stores = await startApp();
  await signIn('amara@example.com');
  const { navigationStore } = stores;
  // Dispatches the navigation first and then wraps the route that became active, so that a model
  // gets the params of its own route. Wrapped before the dispatch, it would be the previous one.
  const go = (...args: Parameters<typeof navigateAction>) => {
    navigationStore.dispatch(navigateAction(...args));
    return new ScreenNavigation(navigationStore.getActiveRoute());
  };
  return { ...stores, go, form: new EditPersonDetailsScreenModel(go('EditPersonDetails')) };
}

beforeEach(() => {
  // Calls are counted and `lastCall` is read below, so those of an earlier test have to go.
  jest.clearAllMocks();
});

test('a profile is saved without empty phones, and stays on the form after a failure', async () => {
  const { form, navigationStore, userStore } = await openForm();
  const [first] = form.userPhones;
  // The form has to hold a copy, or typing would change the store without a save.
  expect(first).not.toBe(userStore.phones[0]);
  form.onAddPhoneClick();
  form.onAddPhoneClick();
  const [, second, third] = form.userPhones;
  expect([second!.label, third!.label]).toEqual(['Home', 'Work']);
  // The two added rows are empty but untouched, so they don't make the form invalid; the empty
  // text typed next does.
  expect(form.isValid).toBe(true);
  form.onPhoneNumberChangeText(second!, '');
  expect(form.isValid).toBe(false);
  form.onPhoneNumberChangeText(second!, '+46701740688');
  form.onPositionChangeText('Head of care');
  form.onEmailAddressChangeText('amara');
  expect(form.isValid).toBe(false);
  form.onEmailAddressChangeText('admin@example.com');

  // This save fails, and the form stays open with its values, so that a corrected email can be
  // sent with the same model.
  await form.onSavePersonDetailsClick();
  expect(navigationStore.activeRouteName).toBe('EditPersonDetails');
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalledTimes(1));
  form.onEmailAddressChangeText(' okafor@example.com ');
  await form.onSavePersonDetailsClick();
  expect(navigationStore.activeRouteName).not.toBe('EditPersonDetails');
  expect(userStore).toMatchObject({ email: 'okafor@example.com', position: 'Head of care' });
  // Work is missing, since its number was never entered.
  expect(userStore.phones.map(({ label }) => label)).toEqual(['Mobile', 'Home']);
});

test('removing a number asks first, removing an empty row doesn’t', async () => {
  const { form } = await openForm();
  const [first] = form.userPhones;
  form.onAddPhoneClick();
  form.onPhoneRemoveClick(form.userPhones[1]!);
  expect(form.userPhones).toEqual([first]);
  form.onPhoneRemoveClick(first!);
  expect(form.userPhones).toEqual([first]);
  // Calls the function that the sheet was given with index 0, the option to delete. Until then the
  // phone is still there.
  actionSheet.show.mock.lastCall![1](0);
  expect(form.userPhones).toEqual([]);
});

test('a picture is saved at once, and a failure is shown', async () => {
  const { form, imagesStore, userStore } = await openForm();
  const { User } = await getCoreClient();
  const upload = jest.spyOn(User, 'setAvatar');
  permissionsToGrant.add('WRITE_EXTERNAL_STORAGE');
  await form.picture.onChoosePhoto();
  // Without a photo from the picker nothing is uploaded.
  expect(upload).not.toHaveBeenCalled();

  photoPicker.choosePhoto.mockResolvedValue({ uri: 'file:///me.jpg', name: '', type: 'image/jpeg' });
  upload.mockRejectedValueOnce(new Error('This is no picture.'));
  await form.picture.onChoosePhoto();
  const failure = 'There was an error during updating your avatar. Please try again.';
  await waitFor(() => expect(dialogs.alert.mock.calls).toEqual([['Error', failure]]));
  upload.mockResolvedValueOnce({ resolutions: { '192x192': 'http://files.test/new' } });
  await form.picture.onChoosePhoto();
  expect(imagesStore.getAvatar(userStore.avatar).url).toMatch(/^http:\/\/files.test\/new\?\d+$/);
  expect(form.picture.isBusy).toBe(false);
});

test.each([
  ['WORK', undefined, 'Work'],
  ["Mom's iPhone", undefined, "Mom's iPhone"],
  ['', undefined, ''],
  ['ACME', 'Fax', 'Fax'],
  ['Mobile', 'my own', 'my own'],
])(
  'a phone with the label "%s" shows "%s" as selected, and is saved as "%s"',
  async (label, chosen, kept) => {
    const { go, navigationStore } = await openForm();
    const phone = Object.assign(new UserPhone(), { label });
    const choice = new ChoosePhoneLabelScreenModel(go('ChoosePhoneLabel', { editedPhone: phone }) as never);
    choice.show();
    // A chosen text that is among the default labels is picked directly; another one goes through
    // the custom field. With undefined nothing is chosen, and `show` alone has to settle the
    // label: WORK becomes Work.
    if (chosen && choice.labels.includes(chosen)) {
      choice.onDefaultLabelSelected(chosen);
    } else if (chosen) {
      choice.enableCustomLabelEditMode();
      choice.onCustomLabelChangeText(chosen);
      choice.confirmCustomLabelEdit();
    }
    choice.goBack();
    expect(phone.label).toBe(kept);
    expect(navigationStore.activeRouteName).toBe('EditPersonDetails');
  },
);
