import { action, reaction } from 'mobx';
import { Platform } from 'react-native';
import { LoginStatus } from '../../app/session/LoginStatus';
import { Model, observed, saved, savedList } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { RouteName } from '../../start/routes';
import { Palette } from '../../ui/tokens/Palette';
import { shouldRedirectToCompanyPage } from '../links/shouldRedirectToCompanyPage';
import { backAction, type NavigationAction, navigateAction } from './navigationActions';
import { matchesPattern } from './paramsComparison';
import type { GivenParams } from './RouteParams';
import { nextStackState } from './rootRouter';
import { FIRST_LOGGED_ROUTE_NAME, MAIN_BAR_SCREEN_INDEX } from './routeNames';
import { isForSignedOut, routeRecord } from './routeTable';
import { restoreStack, StackRoute, StackState } from './StackState';

/** From here on Android draws dark content on a clear status bar. */
const ANDROID_WITH_DARK_STATUS_CONTENT = 23;

const ROOMY_SCREENS: ReadonlySet<RouteName | ''> = new Set([
  'Call',
  'Conversation',
  'CSGConversation',
  'SubConversation',
]);

/** The models that the stack's routes were given: a change in one of them changes the saved stack. */
class RoutedModels extends Model {
  @savedList(() => undefined) accessor models: readonly Model[] = [];
}

/** Owns the app's one stack of screens. Every navigation, whoever asks for it, goes through `dispatch`. */
export class NavigationStore extends PersistedStore {
  @saved accessor navigationState = new StackState();

  @observed accessor mainBarVisible = false;
  @observed accessor statusBarStyle = 'dark-content' as const;
  @observed accessor statusBarTranslucent = true;
  @observed accessor statusBarBackgroundColor: string = 'transparent';
  @observed accessor selectedMainTabIndex: number = MAIN_BAR_SCREEN_INDEX.CONVERSATIONS;
  /** The active route's name as the shell around the screens knows it; "" until it has been derived once. */
  @observed accessor activeRouteName: RouteName | '' = '';

  /** Written by the modal dialog. */
  modalOpened = false;
  modalOpenedName = '';
  lastDispatchedObj: NavigationAction | null = null;

  private readonly routedModels = new RoutedModels();

  constructor() {
    super();
    this.routedModels.onSavedChange = () => this.onSavedChange?.();
  }

  override recoverState(): void {
    this.show(restoreStack(this.navigationState));
  }

  override init(): void {
    if (this.lastDispatchedObj) {
      this.dispatch(this.lastDispatchedObj);
    }
    const { callsStore, notAuthorizedUserStore, userStore } = this.stores;
    const isComingIn = () =>
      this.navigationState.routes.some(({ routeName }) => routeRecord(routeName)?.part === 'signIn');
    // Also when somebody begins: a stale response may have brought something since.
    reaction(isComingIn, () => notAuthorizedUserStore.forgetSecrets());
    // What one person has entered on the way to a sign-in must not reach the next.
    reaction(
      () => userStore.loginStatus === LoginStatus.LOGGED_IN && !isComingIn(),
      () => notAuthorizedUserStore.resetState(),
    );
    reaction(
      () => callsStore.activeCall ?? callsStore.unansweredCall ?? callsStore.callsOnHold.length,
      () => this.updateStatusBarColor(),
    );
  }

  /** The screens that a signed-out user may see stay; all others show what belonged to the user. */
  @action
  resetState(): void {
    const { routes } = this.navigationState;
    const kept = routes.filter(({ routeName }) => isForSignedOut(routeName));
    if (kept.length < routes.length) {
      this.show(kept.length > 0 ? new StackState(kept) : new StackState());
      this.updateDataBasedOnCurrentRoute();
    }
  }

  /** Changes the stack, and yields what it is then. */
  dispatch = action((navigationAction: NavigationAction): StackState => {
    this.lastDispatchedObj = navigationAction;
    if (navigationAction.type === 'NAVIGATE' && navigationAction.routeName === 'CSGConversation') {
      const hideCallButton = this.stores.appViewSettingsStore.callsCsgHidden;
      navigationAction.params = Object.assign(navigationAction.params ?? {}, { hideCallButton });
    }
    this.show(nextStackState(this.navigationState, navigationAction));
    this.updateDataBasedOnCurrentRoute();
    return this.navigationState;
  });

  getActiveRoute = (state: StackState = this.navigationState): StackRoute => state.routes[state.index]!;

  /** The route below the active one, or the active one when it is the only one. */
  getPreviousRoute = (state: StackState = this.navigationState): StackRoute =>
    state.routes[Math.max(state.index - 1, 0)]!;

  getActiveRouteName = (): RouteName => this.getActiveRoute().routeName;

  isRouteInStack = (routeName: RouteName): boolean =>
    this.navigationState.routes.some((route) => route.routeName === routeName);

  /** Whether the last route of that name, and with all that the pattern names, is on top. */
  isRouteActive = (routeName: RouteName, pattern?: object): boolean => {
    const { index, routes } = this.navigationState;
    const place = routes.findLastIndex(
      (route) => route.routeName === routeName && (!pattern || matchesPattern(route.params, pattern)),
    );
    return place === index;
  };

  getRouteKeyToGoBackToRouteWithName = (routeName: RouteName): string | null => {
    const { routes } = this.navigationState;
    const place = routes.findLastIndex((route) => route.routeName === routeName);
    return routes[place + 1]?.key ?? null;
  };

  goBackOrNavigateTo(routeName: RouteName, params: GivenParams = {}): void {
    this.dispatch(
      this.isRouteInStack(routeName)
        ? backAction(this.getRouteKeyToGoBackToRouteWithName(routeName))
        : navigateAction(routeName, params),
    );
  }

  /** From a screen to which a link has led: back to the form over which that has opened, or to the first screen. */
  leaveLink(): void {
    const { cameFromOutside, key } = this.getActiveRoute();
    cameFromOutside ? this.dispatch(backAction(key)) : this.reset();
  }

  /** Derives from the active route what is drawn around the screens, and keeps signed-out users out. */
  @action
  updateDataBasedOnCurrentRoute(): void {
    const { loginStatus, userIsGuest } = this.stores.userStore;
    if (loginStatus === LoginStatus.LOGGED_OUT && !isForSignedOut(this.getActiveRouteName())) {
      this.showFirstRoute();
    }
    this.activeRouteName = this.getActiveRouteName();
    const tab = routeRecord(this.activeRouteName)?.tab;
    this.mainBarVisible = tab !== undefined && !userIsGuest && !this.getActiveRoute().cameFromOutside;
    this.selectedMainTabIndex = tab ?? this.selectedMainTabIndex;
    this.updateStatusBarColor();
  }

  @action
  updateStatusBarColor(): void {
    if (Platform.OS !== 'android') {
      return;
    }
    if (this.modalOpened) {
      this.setOpaqueStatusBar(Palette.Black);
    } else if (this.activeRouteName === 'Initial') {
      this.setInitialStatusBarStyle();
    } else if (this.shouldShowActiveCallTopBar) {
      this.setOpaqueStatusBar(this.stores.callsStore.areAllCallsOnHold ? Palette.Orange : Palette.Accent);
    } else if (this.shouldShowPoorCallConnectionTopBar) {
      this.setOpaqueStatusBar(Palette.Orange);
    } else {
      this.setOpaqueStatusBar(
        Platform.Version < ANDROID_WITH_DARK_STATUS_CONTENT ? Palette.Black : 'transparent',
      );
    }
  }

  @action
  setInitialStatusBarStyle(): void {
    this.statusBarTranslucent = true;
    this.statusBarBackgroundColor = 'transparent';
    this.statusBarStyle = 'dark-content';
  }

  /** Begins anew on the first screen that the user may see. */
  @action
  reset(): void {
    this.showFirstRoute();
    // The main bar, too: nobody else derives it when the screen that has called this is gone.
    this.updateDataBasedOnCurrentRoute();
  }

  /**
   * Gives up a sign-in that was under way, and keeps every other stack. In the browser it is the person who reloads
   * the page, and expects to stay; only the steps go that build on what was entered before.
   */
  @action
  resetSoft(): void {
    if (!isForSignedOut(this.getActiveRouteName())) {
      return;
    }
    const isLoggedIn = this.stores.userStore.loginStatus === LoginStatus.LOGGED_IN;
    const isLasting = ({ routeName }: StackRoute) =>
      isLoggedIn ? routeName === 'ConversationInvitation' : routeRecord(routeName)?.signedOut === 'firstStep';
    const { routes } = this.navigationState;
    const end = routes.findIndex((route) => !isLasting(route));
    const kept = Platform.OS === 'web' ? routes.slice(0, end < 0 ? routes.length : end) : [];
    if (kept.length > 0) {
      this.show(new StackState(kept));
    } else {
      this.reset();
    }
  }

  /** A screen that could not be shown must not be what the next start begins with. */
  @action
  forgetAtRestart(key: string): void {
    const { index, routes } = this.navigationState;
    const marked = routes.map((route) =>
      route.key === key ? new StackRoute(key, route.routeName, route.params, true) : route,
    );
    this.show(new StackState(marked, index));
  }

  /** The parameters with which a conversation's own kind of screen is opened on it. */
  mapConversationParams(conversation: AnyConversation): GivenParams {
    if (conversation.isCSG) {
      return { csgConversation: conversation };
    }
    return conversation.isSubConversation ? { subConversation: conversation } : { conversation };
  }

  get isOneOfCallsView(): boolean {
    return routeRecord(this.activeRouteName)?.part === 'calls';
  }

  get isOneOfCsgConversationsView(): boolean {
    return routeRecord(this.activeRouteName)?.part === 'customers';
  }

  get isOneOfUnauthorizedView(): boolean {
    return isForSignedOut(this.activeRouteName);
  }

  /** A banner there covers what the user has come for, and not only older messages or a caller's picture. */
  get isFullBelowHeader(): boolean {
    return this.hasArrived && !this.mainBarVisible && !ROOMY_SCREENS.has(this.activeRouteName);
  }

  /** Banners cover only the end of a list there. In conversations and calls, and on the dial pad, it is in use. */
  get isBottomFree(): boolean {
    return this.mainBarVisible || (this.isFullBelowHeader && this.activeRouteName !== 'DialPad');
  }

  /** The user has come in, and to where a link or a notification leads. */
  get hasArrived(): boolean {
    return !!this.activeRouteName && !this.isOneOfUnauthorizedView && this.activeRouteName !== 'Awaiter';
  }

  get shouldShowActiveCallTopBar(): boolean {
    const { activeCall, callsOnHold, unansweredCall } = this.stores.callsStore;
    return (
      // Whoever leaves a call that still rings has to find back to it, too.
      (!!activeCall || !!unansweredCall || callsOnHold.length > 0) &&
      !this.isOneOfCallsView &&
      this.activeRouteName !== 'ActiveCalls'
    );
  }

  get shouldShowPoorCallConnectionTopBar(): boolean {
    const { activeCall } = this.stores.callsStore;
    return !!activeCall?.isPoorConnection && this.isOneOfCallsView;
  }

  private showFirstRoute(): void {
    const isLoggedIn = this.stores.userStore.loginStatus === LoginStatus.LOGGED_IN;
    // The app may have ended before the new company had a name.
    const firstLogged = shouldRedirectToCompanyPage() ? 'SignupEnterCompany' : FIRST_LOGGED_ROUTE_NAME;
    const routeName = isLoggedIn ? firstLogged : 'Initial';
    this.show(new StackState([new StackRoute(routeName, routeName)]));
  }

  private show(state: StackState): void {
    this.navigationState = state;
    this.routedModels.models = state.routes
      .flatMap(({ params }): unknown[] => (params instanceof Model ? [params] : Object.values(params ?? {})))
      .filter((value) => value instanceof Model);
  }

  private setOpaqueStatusBar(color: string): void {
    this.statusBarTranslucent = false;
    this.statusBarBackgroundColor = color;
    this.statusBarStyle = 'dark-content';
  }
}
