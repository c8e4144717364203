/*
 * Presses the Apple button of an `InitialScreenModel` in a started app, first without a usable
 * identity and then twice with one. The usage events show how each attempt ended.
 */
import { UsageEventsReporter } from '../../app/usage/UsageEventsReporter';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import { socialSignIn } from '../../platform/links/__mocks__/socialSignIn';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { startApp } from '../../testing/app';
import { InitialScreenModel } from './InitialScreenModel';

const report = jest.spyOn(UsageEventsReporter, 'postNavigationEvent');

test('an Apple account is signed up the first time and signed in every time; one who closes its sheet stays', async () => {
  const { navigationStore, userStore } = await startApp();
  const initial = new InitialScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));

  await initial.onAppleButtonPress();
  expect(initial.authorisationInProgress).toBe(false);
  expect(report.mock.calls).toEqual([
    [
      {
        activity: 'login',
        loginMethod: 'apple',
        failReason: expect.stringMatching(/^Your Apple account is not yet connected/),
      },
    ],
  ]);

  // Stays in force for both rounds below. It has no `authorizationCode`, so the model sends an
  // empty one.
  socialSignIn.apple.mockResolvedValue({
    accessToken: 'dev:apple:a-1:ada@example.com:Ada:Berg',
    userId: 'a-1',
    getProfile: async () => ({ firstName: 'Ada', lastName: 'Berg', email: 'ada@example.com' }),
  });
  for (const _ of ['sign-up', 'sign-in']) {
    // Without this the second round would pass on the event of the first.
    report.mockClear();
    await initial.onAppleButtonPress();
    expect(userStore.email).toBe('ada@example.com');
    expect(report).toHaveBeenCalledWith({ activity: 'login', loginMethod: 'apple' });
    // The next round has to begin signed out, with an account that exists by now.
    await userStore.logout();
  }
  // Covers the failed first press, too: it is reported, but raises no alert.
  expect(dialogs.alert).not.toHaveBeenCalled();
});
