/*
 * These tests run the sign-up screen models in a started app, with the dialogs and the providers'
 * sign-in replaced by mocks. Most begin with `open`, which starts the app, goes to a route and
 * hands out the stores with that route's navigation. They then call the handlers that a screen
 * would call, and read the outcome from the model, the stores, the active route, the last alert
 * and the reported events. Handlers are awaited, except where a test wants something to happen
 * while one is still under way.
 */
import { when } from 'mobx';
import { LoginStatus } from '../../app/session/LoginStatus';
import { UsageEventsReporter } from '../../app/usage/UsageEventsReporter';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { socialSignIn } from '../../platform/links/__mocks__/socialSignIn';
import { backAction, navigateAction } from '../../shell/navigation/navigationActions';
import type { GivenParams } from '../../shell/navigation/RouteParams';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import type { RouteName } from '../../start/routes';
import { getService, signInElsewhere, startApp, stopService } from '../../testing/app';
import { CompanyNameScreenModel } from './CompanyNameScreenModel';
import { EnterEmailScreenModel } from './EnterEmailScreenModel';
import { loadLocationData } from './loadLocationData';
import { PhoneNumberScreenModel } from './PhoneNumberScreenModel';
import { SignupScreenModel } from './SignupScreenModel';
import { findFault, type SignupField } from './signupFields';

/**
 * The spy still calls the real method. Two tests compare its whole list of calls, so a report that
 * was sent twice would fail them.
 */
const report = jest.spyOn(UsageEventsReporter, 'postNavigationEvent');

beforeEach(() => {
  // This drops the recorded calls and keeps the implementations. Without it `nextAlert` could
  // return an alert of an earlier test.
  jest.clearAllMocks();
});

/** What a screen on top of the stack is given. */
async function open(routeName: RouteName, params?: GivenParams) {
  const stores = await startApp();
  const { navigationStore } = stores;
  navigationStore.dispatch(navigateAction(routeName, params));
  // The active route is read after the dispatch, so this navigation belongs to the route that was
  // just opened and not to the one below it.
  return { ...stores, navigation: new ScreenNavigation(navigationStore.getActiveRoute()) };
}

/**
 * The arguments of the latest alert, title first, or undefined when there was none. The pause lets
 * an alert come that is shown only after the handler's promise has ended. It doesn't tell a new
 * alert from one that the same test has seen already.
 */
const nextAlert = async () => {
  await new Promise((resolve) => setTimeout(resolve, 20));
  return dialogs.alert.mock.calls.at(-1);
};

const mia = { email: 'mia@example.org', firstName: 'Mia', lastName: 'Holm' };

/**
 * Queues a single answer, for the next Google sign-in only. A profile without an address leaves
 * that part of the token empty too: `{ firstName: 'Mia' }` gives `dev:google:g-7::Mia:Holm`, so
 * neither source has one to offer.
 */
function atGoogle(profile: Partial<typeof mia>) {
  socialSignIn.google.mockResolvedValueOnce({
    accessToken: `dev:google:g-7:${profile.email ?? ''}:Mia:Holm`,
    userId: 'g-7',
    getProfile: async () => profile,
  });
}

// The lengths are tried at their limits: 30 characters pass and 31 don't, 6 pass and 5 don't.
// Digits are a fault only when a name has nothing else, so "Lind-Åberg 3" passes.
test.each<[SignupField, string, string | undefined]>([
  ['firstName', '', 'First name should not be empty'],
  ['firstName', 'x'.repeat(30), undefined],
  ['firstName', 'x'.repeat(31), 'First name should be a maximum of 30 characters'],
  ['lastName', '123', 'Last name should not contain only numbers'],
  ['lastName', 'Lind-Åberg 3', undefined],
  ['lastName', "O'Hara", 'Last name is invalid'],
  ['email', '123', 'Email should not contain only numbers'],
  ['email', 'mia@example', 'Email is invalid'],
  ['password', '12345', 'Password should be a minimum of 6 characters'],
  ['password', '123456', undefined],
  ['password', 'x'.repeat(33), 'Password should be a maximum of 32 characters'],
])('%s "%s": %s', (field, value, fault) => {
  expect(findFault(field, value)).toBe(fault);
});

test('the form begins with what is known of a guest, names its first fault, and goes on when nobody has the address', async () => {
  const { navigation, navigationStore, notAuthorizedUserStore } = await open('Signup', {
    guestUserInvitationParams: { ...mia, email: 'agent@example.com' },
  });
  const signup = new SignupScreenModel(navigation);
  expect(notAuthorizedUserStore).toMatchObject({ firstName: 'Mia', email: 'agent@example.com' });
  // The password is still empty here, but a field isn't marked before the first submit.
  expect(signup.passwordValid).toBe(true);

  signup.onFieldChange('lastName', '');
  await signup.onSubmit();
  // Both empty fields are marked, while the error names only the last name, which comes first in
  // the form.
  expect(signup).toMatchObject({ lastNameValid: false, passwordValid: false });
  expect(signup.error).toEqual({ title: 'Last name should not be empty' });

  signup.onFieldChange('lastName', 'Holm');
  signup.onFieldChange('password', 'secret-1');
  await signup.onSubmit();
  // The guest's address belongs to an existing account. Only the service can tell, so this fault
  // comes after the form's own checks have passed.
  expect(signup.error).toEqual({ title: 'Sign up failed', body: 'Email is already in use' });

  signup.onFieldChange('email', 'mia@example.org');
  await signup.onSubmit();
  expect(navigationStore.activeRouteName).toBe('SignupPhoneNumber');
  // The test has chosen no country itself; this one was found from the person's location.
  expect(notAuthorizedUserStore.selectedCountry).toMatchObject({ longCode: 'SWE' });
  expect(dialogs.alert).not.toHaveBeenCalled();

  navigationStore.dispatch(backAction(null));
  // Not awaited, so that the person leaves the form while the submit is under way. When it ends it
  // must not open the phone number step on top of the screen they went back to.
  const goingOn = signup.onSubmit();
  navigation.goBack();
  await goingOn;
  expect(navigationStore.activeRouteName).toBe('Initial');
});

test('without a connection each step says so, and nothing that was wrong before', async () => {
  const { navigation, notAuthorizedUserStore } = await open('Signup');
  // Countries and location have to be there before the service stops, as the phone number step
  // below needs them.
  await loadLocationData();
  Object.assign(notAuthorizedUserStore, { ...mia, email: 'agent@example.com', password: 'secret-1' });
  const signup = new SignupScreenModel(navigation);
  // This leaves the error about the used address behind, which the next submit has to replace with
  // the one about the connection.
  await signup.onSubmit();
  signup.onFieldChange('email', mia.email);
  stopService();
  await signup.onSubmit();
  expect(signup.error?.body).toMatch('check your internet connection');

  const step = new PhoneNumberScreenModel(navigation);
  step.onPhoneNumberChangeText('701740699');
  await step.onSubmit();
  // The form keeps its error in the model, while this step shows the same text in an alert.
  expect(await nextAlert()).toEqual(['Error', signup.error!.body]);
});

test('what is typed while the PIN is asked for changes nothing', async () => {
  const { navigation, notAuthorizedUserStore } = await open('SignupPhoneNumber');
  Object.assign(notAuthorizedUserStore, { ...mia, password: 'secret-1' });
  await loadLocationData();
  const step = new PhoneNumberScreenModel(navigation);
  step.onPhoneNumberChangeText('701740699');
  // The request is under way when the last digit changes from 9 to 8. The second PIN, asked for
  // below, must still go to the number that was submitted, hence two letters to +46701740699.
  const isSent = step.onSubmit();
  step.onPhoneNumberChangeText('701740698');
  await isSent;
  await notAuthorizedUserStore.requestSignupPIN();
  expect(getService().control.letters({ recipient: '+46701740699' })).toHaveLength(2);
});

test('race: two loads of the countries both end, and keep the country that was chosen meanwhile', async () => {
  const { locationStore, notAuthorizedUserStore } = await startApp();
  const loads = [loadLocationData(), loadLocationData()];
  // From here on Norway can be looked up, while the loads may still be busy with the languages or
  // the location. Their check of the chosen country has to leave it alone.
  await when(() => locationStore.isCountriesInitiallyLoaded);
  const norway = locationStore.getCountryByLongCountryCode('NOR')!;
  notAuthorizedUserStore.setSelectedCountry(norway);
  await Promise.all(loads);
  expect(notAuthorizedUserStore.selectedCountry).toBe(norway);
});

test("a provider's account without an address becomes a user once there is one, who then names the company", async () => {
  const { navigation, navigationStore, userStore, accountStore } = await open('Signup');
  const { social } = new SignupScreenModel(navigation);
  atGoogle({ firstName: 'Mia' });
  await social.onGoogleClick();
  expect(navigationStore.activeRouteName).toBe('SignupEnterEmail');

  const emailStep = new EnterEmailScreenModel();
  // Nothing has been typed yet, so the step itself objects, with a validation error and no alert.
  await emailStep.onSubmit();
  expect(emailStep.validationError).toEqual({ title: 'Please check that your email address is correct.' });
  emailStep.onChangeText('agent@example.com');
  await emailStep.onSubmit();
  // The service refuses this address. The provider's account is kept, so another address can be
  // tried without a new Google sign-in.
  expect(await nextAlert()).toEqual(['Error', 'There is already an account with this e-mail address.']);
  emailStep.onChangeText('mia@example.org');
  await emailStep.onSubmit();
  expect(userStore).toMatchObject({ loginStatus: LoginStatus.LOGGED_IN, firstName: 'Mia' });
  // The new user is an admin, so `finishSignup` resets the stack to this one route, and no step
  // before it can be reached.
  expect(navigationStore.navigationState.routes.map(({ routeName }) => routeName)).toEqual([
    'SignupEnterCompany',
  ]);

  const companyStep = new CompanyNameScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  // One letter between blanks isn't enough for a name.
  companyStep.onChangeText(' H ');
  await companyStep.onSubmit();
  expect(companyStep.error?.title).toMatch(/^Please add your company/);
  companyStep.onChangeText('Holm & Co');
  await companyStep.onSubmit();
  await when(() => navigationStore.activeRouteName === 'Conversations');
  expect(accountStore.companyName).toBe('Holm & Co');
  // The report waits for the company step. The provider and its user id have come there as the
  // route's `signupMethod`.
  expect(report.mock.calls).toEqual([[{ activity: 'signup', loginMethod: 'google', loginMethodId: 'g-7' }]]);
});

test('whoever joins a team that has invited them is not asked for its name', async () => {
  const { navigation, navigationStore } = await open('Signup');
  // The invitation has to exist before Mia signs up, since it decides whether she becomes an admin
  // or joins the team.
  const { InviteService } = await signInElsewhere('admin@example.com');
  await InviteService.sendInvite({ team_id: 'brightwater', invitee_list: [{ invitee_email: mia.email }] });
  atGoogle(mia);
  await new SignupScreenModel(navigation).social.onGoogleClick();
  await when(() => navigationStore.activeRouteName === 'Conversations');
  // Here `finishSignup` sends the report itself, with the same content as after the company step.
  expect(report.mock.calls).toEqual([[{ activity: 'signup', loginMethod: 'google', loginMethodId: 'g-7' }]]);
});

test("leaving Facebook's sign-in says nothing, and leaving Google's is a failure", async () => {
  const { navigation } = await open('Signup');
  const { social } = new SignupScreenModel(navigation);
  // No answer is queued for either provider, so both sign-ins end without an account.
  await social.onFacebookClick();
  expect(await nextAlert()).toBeUndefined();
  await social.onGoogleClick();
  expect(await nextAlert()).toEqual([
    'Error',
    'There was an error during connecting your Google account. Please try again',
  ]);
  // The progress dialog has to close after a sign-in that was left as well, or it would cover the
  // form.
  expect(social.onProgressDialogVisible).toBe(false);
});
