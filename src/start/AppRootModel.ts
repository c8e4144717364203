import { runInAction, when } from 'mobx';
import { APP_LOADED_TIMESTAMP_STORAGE_KEY } from '../app/appConstants';
import { ConnectionStore } from '../app/connection/ConnectionStore';
import { AppStateService } from '../app/events/AppStateService';
import { whenDrawn } from '../app/events/whenDrawn';
import { InitialDataLoader } from '../app/initialData/InitialDataLoader';
import { ScreenModel } from '../app/ScreenModel';
import { LoginStatus } from '../app/session/LoginStatus';
import { observed } from '../app/state/model';
import { AnalyticsService } from '../app/usage/AnalyticsService';
import { CallUiManager } from '../calls/bar/CallUiManager';
import { OpenedNotifications } from '../notifications/OpenedNotifications';
import { SoundService } from '../notifications/SoundService';
import { automaticContactsCheck } from '../people/contacts/automaticContactsCheck';
import { inactivityTracker } from '../people/presence/inactivityTracker';
import { onBackButton } from '../platform/device/backButton';
import { appRestart } from '../platform/lifecycle/appRestart';
import { restartMark } from '../platform/lifecycle/restartMark';
import { splashScreen } from '../platform/lifecycle/splashScreen';
import { storage } from '../platform/storage/storage';
import { DeepLinkService } from '../shell/links/DeepLinkService';
import { backAction } from '../shell/navigation/navigationActions';
import { routeRecord } from '../shell/navigation/routeTable';
import type { StoreRegistry } from './storeRegistry';

const LINK_PATIENCE_MS = 2000;

/**
 * Starts the app step by step once its stores are restored. Android can draw it anew before it ends the former drawing,
 * which therefore stops nothing: what is begun here begins anew by itself.
 */
export class AppRootModel extends ScreenModel {
  private static servedStores: StoreRegistry | undefined;

  /** The first screen is chosen, and replaces the splash screen. */
  @observed accessor hydrated = false;
  private readonly isNewProcess = isNewProcess();

  constructor() {
    super();
    this.stores.navigationStore.setInitialStatusBarStyle();
  }

  protected override onShown(): void {
    const { appViewSettingsStore, commonStore } = this.stores;
    this.untilGone(
      when(
        () => commonStore.storesInitialized,
        () => {
          this.initStoresFromNavigationRouteParams();
          // Only now: loading would slow down the first screen, which is drawn from saved data.
          this.markAppLoaded().finally(InitialDataLoader);
        },
      ),
    );
    this.startServices();
    OpenedNotifications.init();
    appViewSettingsStore.getAppViewSettings().catch(() => {});
    this.untilGone(onBackButton(this.handleHardwareBackPress));
  }

  /**
   * Only once: Android can destroy all screens, and draw them again later, while the app and its connection go on.
   * Meanwhile the user still has to be shown as away, and to be disconnected after a while.
   */
  private startServices(): void {
    const { callsStore, commonStore, userStore } = this.stores;
    if (AppRootModel.servedStores === this.stores) {
      return;
    }
    AppRootModel.servedStores = this.stores;
    // Before the connection, which an iPhone closes when the app is left: the others have to hear of it first.
    inactivityTracker.init(userStore, callsStore);
    ConnectionStore.init();
    AppStateService.init();
    when(
      () => commonStore.storesInitialized,
      () => AnalyticsService.init(),
    );
  }

  /** Saved routes contain copies of models. Adds those that their stores no longer have. */
  initStoresFromNavigationRouteParams(): void {
    const { companiesStore, conversationsStore, csgConversationsStore, navigationStore } = this.stores;
    const { participantsStore, userStore } = this.stores;
    if (userStore.loginStatus !== LoginStatus.LOGGED_IN) {
      // They belong to a session that has ended.
      return;
    }
    for (const { params } of navigationStore.navigationState.routes) {
      const { conversation, csgConversation, subConversation, participant, company } = params ?? {};
      if (csgConversation && !conversation) {
        csgConversationsStore.appendConversations([csgConversation]);
        csgConversationsStore.reloadCoreMessagesDataToResend(csgConversation);
      } else if (conversation || subConversation) {
        const regular = (conversation || subConversation)!;
        // A new subtopic is added with its first answer. If it was in the store already, it would be taken for one that
        // exists at the service.
        if (!regular.isNew || !regular.isSubtopic) {
          conversationsStore.appendConversations([regular]);
          conversationsStore.reloadCoreMessagesDataToResend(regular);
        }
      } else if (participant?.id && !participantsStore.participants.has(participant.id)) {
        // A copy that is being edited must not replace the customer.
        participantsStore.participants.set(participant.id, participant);
      } else if (company?.id) {
        companiesStore.companies.set(company.id, company);
      }
    }
  }

  /** Chooses the first screen: from a link or a notification, and otherwise the user's default one. */
  async markAppLoaded(): Promise<void> {
    const { commonStore, navigationStore } = this.stores;
    const savedStack = navigationStore.navigationState;
    await followFirstLink();
    // A link may also lead to another app, or fail.
    const isChosenByLink = navigationStore.navigationState !== savedStack;
    if (!isChosenByLink && !commonStore.initialNotificationRouteChanged) {
      (await this.isNewProcess) ? navigationStore.reset() : navigationStore.resetSoft();
    }
    navigationStore.updateDataBasedOnCurrentRoute();
    runInAction(() => {
      this.hydrated = true;
    });
    if (navigationStore.activeRouteName !== 'Initial') {
      splashScreen.hide();
    }
    CallUiManager.init();
    await whenDrawn();
    SoundService.init();
    automaticContactsCheck.init();
  }

  /** The phone's back button. Yields false to let the system leave the app. */
  handleHardwareBackPress = (): boolean => {
    const { navigationStore } = this.stores;
    const { cameFromOutside, key, routeName } = navigationStore.getActiveRoute();
    if (routeRecord(routeName)?.isBottom && !cameFromOutside) {
      return false;
    }
    navigationStore.dispatch(backAction(key));
    return true;
  };
}

/** Timeout: a link to the web app needs an answer of the service, for which the first screen waits only briefly. */
async function followFirstLink(): Promise<void> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const isTakingLong = new Promise<void>((resolve) => {
    timer = setTimeout(resolve, LINK_PATIENCE_MS);
  });
  // It fails when the app wasn't started by a link.
  await Promise.race([DeepLinkService.init().catch(() => {}), isTakingLong]);
  clearTimeout(timer);
}

/** False if only the JavaScript was restarted, as after a change of the language. */
async function isNewProcess(): Promise<boolean> {
  const mark = await appRestart.getProcessMark();
  if (mark === undefined) {
    return !(await restartMark.isThere().catch(() => false));
  }
  const lastMark = await storage.read(APP_LOADED_TIMESTAMP_STORAGE_KEY).catch(() => undefined);
  if (mark !== lastMark) {
    storage.write(APP_LOADED_TIMESTAMP_STORAGE_KEY, mark).catch(() => {});
  }
  return mark !== lastMark;
}
