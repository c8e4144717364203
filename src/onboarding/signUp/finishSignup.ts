import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ACTIVITY } from '../../app/usage/activity';
import { type NavigationActivity, UsageEventsReporter } from '../../app/usage/UsageEventsReporter';
import { DeepLinkService } from '../../shell/links/DeepLinkService';
import { navigateAction, resetAction } from '../../shell/navigation/navigationActions';

/** How somebody has signed up, for the report that ends the sign-up. */
export type SignupMethod = Pick<NavigationActivity, 'loginMethod' | 'loginMethodId'>;

/**
 * Goes on when the new user is signed in. Nothing leads back into the steps before. Whoever has joined the team of
 * a company that was there already has no company to name.
 */
export function finishSignup(signupMethod: SignupMethod): void {
  const { navigationStore, userStore } = StoreAwareModel.stores;
  if (userStore.isAdmin) {
    navigationStore.dispatch(resetAction(navigateAction('SignupEnterCompany', { signupMethod })));
  } else {
    DeepLinkService.redirectToFirstLoggedInPath();
    UsageEventsReporter.postNavigationEvent({ activity: ACTIVITY.SIGN_UP, ...signupMethod });
  }
}
