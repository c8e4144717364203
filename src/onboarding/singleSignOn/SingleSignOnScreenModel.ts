import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { getCoreClient } from '../../app/session/coreClient';
import { LoginStatus } from '../../app/session/LoginStatus';
import { dialogs } from '../../platform/dialogs/dialogs';
import { DeepLinkService } from '../../shell/links/DeepLinkService';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { navigateAction, resetAction } from '../../shell/navigation/navigationActions';
import { withParams } from '../../shell/navigation/RouteParams';
import { FIRST_LOGGED_ROUTE_NAME } from '../../shell/navigation/routeNames';
import { isForSignedOut } from '../../shell/navigation/routeTable';
import { singleSignOnMessages } from './texts';

/** Learns from the service where a single sign-on link leads, and whom it signs in, and goes there. */
export class SingleSignOnScreenModel extends NavigatingScreenModel {
  protected override onShown(): void {
    // Whoever is only just signing in has opened the link since, and wants to go there.
    const isSignedIn = this.stores.userStore.loginStatus === LoginStatus.LOGGED_IN;
    this.verifySSOLogin(isSignedIn ? this.askToLeave : undefined);
  }

  /** `mayLeave`: whether somebody else's link may sign the user out. */
  async verifySSOLogin(mayLeave = async () => true): Promise<void> {
    const { token = '', isOpen } = this.navigation.params;
    try {
      const { Auth } = await getCoreClient();
      if (isOpen) {
        await DeepLinkService.handleOpenSSORoute(await Auth.verifyOpenSSO(token));
      } else {
        const { notificationsStore, userStore } = this.stores;
        await userStore.inTurn(async () => {
          const { path, token: tokens } = await Auth.verifySSO(token, async () => {
            const isLeaving = await mayLeave();
            if (isLeaving) {
              // That takes the session of the registration, which ends now.
              notificationsStore.disablePushNotifications();
            }
            return isLeaving;
          });
          // Not before: anybody can make up a link, and what a user has not sent yet goes with the session.
          if (tokens) {
            await userStore.makeRoom();
          } else {
            // The link's session may have taken the place of one that was over.
            notificationsStore.pushNotificationTokenSent = false;
            notificationsStore.sendPushNotificationToken();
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

  private askToLeave = (): Promise<boolean> =>
    new Promise((resolve) => {
      // Others who want to sign in wait for the answer.
      this.untilGone(() => resolve(false));
      dialogs.alert(
        intl.formatMessage(singleSignOnMessages.otherAccountTitle),
        intl.formatMessage(singleSignOnMessages.otherAccountBody),
        [
          { text: intl.formatMessage(commonMessages.cancel), style: 'cancel', onPress: () => resolve(false) },
          {
            text: intl.formatMessage(commonMessages.continue),
            style: 'destructive',
            onPress: () => resolve(true),
          },
        ],
      );
    });

  /** Back to where the user was, over the first screen: a single one could be a dead end. */
  private leave(): void {
    const { navigationStore, userStore } = this.stores;
    if (this.navigation.params.cameFromOutside) {
      this.goBack();
      return;
    }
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
