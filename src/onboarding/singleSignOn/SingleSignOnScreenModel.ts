import type { TokenSet } from 'core-client';
import { handleApiError } from '../../app/errors/apiErrors';
import { getCoreClient } from '../../app/session/coreClient';
import { LoginStatus } from '../../app/session/LoginStatus';
import { DeepLinkService } from '../../shell/links/DeepLinkService';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { navigateAction, resetAction } from '../../shell/navigation/navigationActions';
import { withParams } from '../../shell/navigation/RouteParams';
import { FIRST_LOGGED_ROUTE_NAME } from '../../shell/navigation/routeNames';
import { isForSignedOut } from '../../shell/navigation/routeTable';

/** Learns from the service where a single sign-on link leads, and whom it signs in, and goes there. */
export class SingleSignOnScreenModel extends NavigatingScreenModel {
  protected override onShown(): void {
    this.verifySSOLogin();
  }

  async verifySSOLogin(): Promise<void> {
    const { token = '', isOpen } = this.navigation.params;
    try {
      const { Auth } = await getCoreClient();
      if (isOpen) {
        await DeepLinkService.handleOpenSSORoute(await Auth.verifyOpenSSO(token));
      } else {
        const { userStore } = this.stores;
        await userStore.inTurn(async () => {
          const { path, token: tokens } = await this.withoutPushes(() => Auth.verifySSO(token));
          // Not before: anybody can make up a link, and what a user has not sent yet goes with the session.
          if (tokens) {
            await userStore.makeRoom();
          }
          await DeepLinkService.handleRoutes(path, tokens);
        });
      }
    } catch (error) {
      handleApiError({ error });
    }
    // The link was refused, or has led out of the app.
    if (this.navigation.isOnTop) {
      this.leave();
    }
  }

  /** Stops the pushes first, since that takes the session of the registration, which the link may end. */
  private async withoutPushes<Answer extends { token?: TokenSet }>(
    verify: () => Promise<Answer>,
  ): Promise<Answer> {
    const { notificationsStore } = this.stores;
    notificationsStore.disablePushNotifications();
    let hasNewSession = false;
    try {
      const answer = await verify();
      hasNewSession = !!answer.token;
      return answer;
    } finally {
      if (!hasNewSession) {
        notificationsStore.sendPushNotificationToken();
      }
    }
  }

  /** Back to where the user was, over the first screen: a single one could be a dead end. */
  private leave(): void {
    const { navigationStore, userStore } = this.stores;
    const isSignedIn = userStore.loginStatus === LoginStatus.LOGGED_IN;
    const firstRouteName = isSignedIn ? FIRST_LOGGED_ROUTE_NAME : 'Initial';
    const routes = [navigateAction(firstRouteName)];

    const { previousRoute } = this.navigation.params;
    const { routeName = firstRouteName, params } = previousRoute ?? {};
    if (routeName !== firstRouteName && isSignedIn !== isForSignedOut(routeName)) {
      routes.push(navigateAction(routeName, withParams(params, {})));
    }
    navigationStore.dispatch(resetAction(...routes));
  }
}
