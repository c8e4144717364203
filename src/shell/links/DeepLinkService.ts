import type { TokenSet } from 'core-client';
import { when } from 'mobx';
import { WEB_APP_ACCOUNT_SETTINGS_RELATIVE_PATH } from '../../app/appConstants';
import { buildSettings } from '../../app/buildSettings';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { handleApiError } from '../../app/errors/apiErrors';
import { setPrioritizedPromiseBeforeRefresh } from '../../app/initialData/InitialDataLoader';
import { intl } from '../../app/language/intl';
import { isLoading } from '../../app/loadStates';
import { getCoreClient, setNoInitialPresenceAfterNextReconnect } from '../../app/session/coreClient';
import { LoginMethod } from '../../app/session/LoginMethod';
import { LoginStatus } from '../../app/session/LoginStatus';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { appLink } from '../../platform/links/appLink';
import { openUrl } from '../../platform/links/openUrl';
import { fromOutsideAction, navigateAction, resetAction } from '../navigation/navigationActions';
import { FIRST_LOGGED_ROUTE_NAME } from '../navigation/routeNames';
import { ScreenNavigation } from '../navigation/ScreenNavigation';
import { type ConversationRedirectData, LinkedConversation } from './LinkedConversation';
import {
  conversationOfLink,
  deepLinkSchema,
  isWebAppPage,
  type LinkName,
  matchLink,
  pathOfLink,
} from './linkPatterns';
import { shouldRedirectToCompanyPage } from './shouldRedirectToCompanyPage';
import { linkMessages } from './texts';

/** The links that somebody who is signed out may follow, or a guest, who has nothing but conversations. */
const LINKS_FOR_EVERYBODY: readonly (LinkName | undefined)[] = ['SSO', 'OpenSSO', 'ConversationInvitation'];

/**
 * Turns links into navigation: those that the system hands to the app, those in dialogs, the paths of notifications
 * and of single sign-on. It also knows where a sign-in leads.
 */
class LinkOpener extends StoreAwareModel {
  private stopListening: (() => void) | undefined;

  private get isSignedIn(): boolean {
    return this.stores.userStore.loginStatus === LoginStatus.LOGGED_IN;
  }

  /** Listens to links, and opens the one that has started the app; fails when none has. */
  async init(): Promise<void> {
    this.destroy();
    this.stopListening = appLink.onOpened(this.handleDeepLink);
    const link = await appLink.getInitial();
    if (link === undefined) {
      return Promise.reject();
    }
    try {
      await this.handleOpenDeepLinkURL(link);
    } catch (error) {
      handleApiError({ error });
      throw error;
    }
  }

  destroy(): this {
    this.stopListening?.();
    return this;
  }

  handleDeepLink = (link: string): void => {
    this.handleOpenDeepLinkURL(link).catch((error) => handleApiError({ error }));
  };

  async handleOpenDeepLinkURL(url: string, onDone?: () => void, fromNotification = false): Promise<void> {
    const path = pathOfLink(url);
    if (path === undefined) {
      throw unopenable();
    }
    await this.handleRoutes(path, undefined, onDone, fromNotification);
  }

  /** A link in a dialog's text. */
  handleOpenLinkURL(url = '', onDone?: () => void): void {
    if (url.startsWith(deepLinkSchema)) {
      this.handleOpenDeepLinkURL(url, onDone).catch((error) => handleApiError({ error }));
    } else {
      openUrl(url);
    }
  }

  /**
   * Opens the place to which a path leads, and tells `onDone` when that is one in the app. A token signs its user in
   * first.
   */
  async handleRoutes(
    fullPath: string,
    token?: TokenSet,
    onDone?: () => void,
    fromNotification = false,
  ): Promise<void> {
    const path = fullPath.replace(/^\//, '');
    const link = matchLink(path);
    if (token) {
      if (this.isSignedIn) {
        return;
      }
      await this.stores.userStore.loginWithToken(token, LoginMethod.KALVORA_SSO);
      if (!link) {
        this.begin(FIRST_LOGGED_ROUTE_NAME);
        return;
      }
    }
    const conversation = link && conversationOfLink(link);
    if (conversation) {
      await this.redirectToConversation(conversation, fromNotification).catch((error) =>
        handleApiError({ error, errorHandled: true }),
      );
      onDone?.();
      return;
    }

    await this.waitForStores(fromNotification);
    const { navigationStore, userStore } = this.stores;
    const { name, values: { token: linkToken } = {} } = link ?? {};
    const isMember = this.isSignedIn && !userStore.userIsGuest;
    if (!isMember && !LINKS_FOR_EVERYBODY.includes(name)) {
      navigationStore.reset();
      if (!link) {
        throw unopenable();
      }
      onDone?.();
      return;
    }
    switch (name) {
      case 'SSO':
      case 'OpenSSO': {
        const previousRoute = navigationStore.getActiveRoute();
        this.open('SSO', { token: linkToken, isOpen: name === 'OpenSSO', previousRoute });
        break;
      }
      case 'ConversationInvitation':
        this.open('ConversationInvitation', { token: linkToken });
        break;
      case 'Notifications':
        this.open('Notifications');
        break;
      case 'People':
      case 'PeopleTeam':
      case 'PeopleContacts':
        this.open('People', { isContactsTab: name === 'PeopleContacts' });
        break;
      default:
        await this.openWebAppLink(path);
        return;
    }
    onDone?.();
  }

  /** The path that an open single sign-on leads to. Somebody who is signed out comes to it after the next sign-in. */
  async handleOpenSSORoute(path: string): Promise<void> {
    if (this.isSignedIn) {
      await this.handleRoutes(path);
    } else {
      this.stores.notAuthorizedUserStore.ssoPathToNavigateAfterAuth = path;
      this.begin('Initial');
    }
  }

  /** Opens a conversation; one that isn't loaded is waited for on the `Awaiter` route. */
  async redirectToConversation(data: ConversationRedirectData, fromNotification = false): Promise<void> {
    const linked = new LinkedConversation(data);
    const { commonStore, navigationStore } = this.stores;
    if (fromNotification) {
      setNoInitialPresenceAfterNextReconnect(true);
      if (!commonStore.storesInitialized) {
        commonStore.initialRegularConversationId = linked.isCsg ? null : linked.targetId;
        commonStore.initialCSGConversationJid = linked.isCsg ? linked.targetId : null;
        commonStore.initialSubConversationId = linked.childId;
      }
    }
    await this.waitForStores(fromNotification);
    if (!this.isSignedIn) {
      navigationStore.reset();
    } else if (linked.isLoaded) {
      linked.show();
    } else {
      this.open('Awaiter', { conversationRedirectData: data });
      this.showWhenLoaded(linked);
    }
  }

  /** The linked conversation doesn't exist, or the user has waited long enough for it. */
  handleMissingConvScenario(): void {
    this.stores.navigationStore.leaveLink();
  }

  /** Where a sign-in or a sign-up leads. */
  async redirectToFirstLoggedInPath(): Promise<void> {
    const { navigationStore, notAuthorizedUserStore, userStore } = this.stores;
    const { uniqueLocalId } = userStore;
    await this.learnCompanyName();
    // Race: a single sign-on that was opened meanwhile leads on by itself, also when it is refused.
    if (userStore.uniqueLocalId !== uniqueLocalId || navigationStore.getActiveRouteName() === 'SSO') {
      return;
    }
    const { routes } = navigationStore.navigationState;
    const invitation = routes.find(({ routeName }) => routeName === 'ConversationInvitation');
    if (invitation) {
      // Who was invited has chosen to come with an account.
      const token = encodeURIComponent(invitation.params?.token ?? '');
      notAuthorizedUserStore.ssoPathToNavigateAfterAuth = `conversation_invitation/${token}`;
    }
    if (shouldRedirectToCompanyPage()) {
      this.begin('SignupEnterCompany');
      return;
    }
    const path = notAuthorizedUserStore.ssoPathToNavigateAfterAuth;
    const { key } = navigationStore.getActiveRoute();
    if (path) {
      notAuthorizedUserStore.ssoPathToNavigateAfterAuth = '';
      await this.handleRoutes(path).catch((error) => handleApiError({ error }));
    }
    // A path may also lead to the browser, or nowhere.
    if (navigationStore.getActiveRoute().key === key) {
      this.begin(FIRST_LOGGED_ROUTE_NAME);
    }
  }

  /** Opens a page of the web app, signed in: in the system's browser or in this app. */
  async openWebAppLink(relativePath: string, inApp = false): Promise<void> {
    if (!isWebAppPage(relativePath)) {
      throw unopenable();
    }
    if (inApp) {
      const title = new URL(buildSettings.WEB_APP_HOST).hostname;
      this.stores.navigationStore.dispatch(
        navigateAction('InAppWebPage', { relativePathToSSO: relativePath, title }),
      );
    } else if (!(await openUrl(this.getSSOPath(relativePath)))) {
      throw unopenable();
    }
  }

  openAccountSettings(): Promise<void> {
    return this.openWebAppLink(WEB_APP_ACCOUNT_SETTINGS_RELATIVE_PATH);
  }

  /** The address under which a page of the web app opens signed in, once. */
  async getSSOPath(relativePath: string): Promise<string> {
    const { Auth } = await getCoreClient();
    const { base_url, 'sso-token': token } = await Auth.createSSO(relativePath);
    return `${base_url}${base_url.endsWith('/') ? '' : '/sso-mobile'}/${token}`;
  }

  private open(...route: Parameters<typeof navigateAction>): void {
    this.stores.navigationStore.dispatch(fromOutsideAction(navigateAction(...route)));
  }

  /** Where somebody who comes in begins. */
  private begin(...route: Parameters<typeof navigateAction>): void {
    this.stores.navigationStore.dispatch(resetAction(navigateAction(...route)));
  }

  /** A notification can be opened before the app has started; then it chooses the first screen. */
  private async waitForStores(fromNotification: boolean): Promise<void> {
    const { commonStore } = this.stores;
    if (!commonStore.storesInitialized) {
      commonStore.initialNotificationRouteChanged = fromNotification;
      await when(() => commonStore.storesInitialized);
      // What was entered on the saved screens is gone.
      this.stores.navigationStore.reset();
    }
  }

  /** Downloads what the route on top waits for. What the answer doesn't bring doesn't exist. */
  private async showWhenLoaded(linked: LinkedConversation): Promise<void> {
    const awaiter = new ScreenNavigation(this.stores.navigationStore.getActiveRoute());
    let attempt: Promise<unknown> | undefined;
    const answered = untilAnswered(async () => {
      if (!awaiter.isLeft) {
        attempt = linked.download();
        await attempt;
      }
    });
    setPrioritizedPromiseBeforeRefresh(attempt);
    await Promise.race([answered, when(() => linked.isLoaded || awaiter.isLeft)]);
    // A call may have come over it, and comes first.
    await when(() => awaiter.isOnTop || awaiter.isLeft);
    if (!linked.target) {
      linked.deactivate();
    }
    if (awaiter.isOnTop) {
      linked.target ? linked.show() : this.handleMissingConvScenario();
    }
  }

  private async learnCompanyName(): Promise<void> {
    const { accountStore, userStore } = this.stores;
    if (userStore.isAdmin && !accountStore.isAccountDataLoaded) {
      await accountStore.getAccountData().catch(() => {});
      // Duplicate: the store doesn't wait for a download that was under way already.
      await when(() => !isLoading(accountStore.accountDataLoadState));
    }
  }
}

function unopenable(): Error {
  return new Error(intl.formatMessage(linkMessages.cantBeOpened));
}

export const DeepLinkService = new LinkOpener();
