import { runInAction } from 'mobx';
import { BackHandler, Platform } from 'react-native';
import { appRestart } from '../../platform/appRestart';
import { splashScreen } from '../../platform/splashScreen';
import { storage } from '../../platform/storage';
import { backAction } from '../../shell/navigation/navigationActions';
import type { RouteName } from '../../shell/navigation/routes';
import { APP_LOADED_TIMESTAMP_STORAGE_KEY } from '../appConstants';
import { ConnectionStore } from '../connection/ConnectionStore';
import { AppStateService } from '../events/AppStateService';
import { ScreenModel } from '../ScreenModel';
import { observed } from '../state/model';
import { whenWithDisposer } from '../state/whenWithDisposer';

/** Where the phone's back button leaves the app. */
const BOTTOM_ROUTES: readonly RouteName[] = [
  'Notifications',
  'CSG',
  'Conversations',
  'People',
  'Settings',
  'Initial',
  'SignupEnterCompany',
  'SignupEnterEmail',
  'ResetPasswordEmailSent',
  'SSO',
  'Awaiter',
];

/** The order in which the app starts once its stores are restored, and ends. */
export class AppRootModel extends ScreenModel {
  /** The first screen is known, so the screens take the place of the splash. */
  @observed accessor hydrated = false;

  constructor() {
    super();
    this.stores.navigationStore.setInitialStatusBarStyle();
  }

  protected override onShown(): void {
    whenWithDisposer(
      () => this.stores.commonStore.storesInitialized,
      (cancel) => this.untilGone(cancel),
    ).then(
      () => this.markAppLoaded(),
      () => {},
    );
    ConnectionStore.init();
    this.untilGone(() => ConnectionStore.destroy());
    if (Platform.OS === 'android') {
      const backButton = BackHandler.addEventListener('hardwareBackPress', this.handleHardwareBackPress);
      this.untilGone(() => backButton.remove());
    }
    this.untilGone(() => AppStateService.destroy());
  }

  async markAppLoaded(): Promise<void> {
    const { navigationStore } = this.stores;
    if (await this.isNewProcess()) {
      navigationStore.reset();
    } else {
      navigationStore.resetSoft();
    }
    navigationStore.updateDataBasedOnCurrentRoute();
    runInAction(() => {
      this.hydrated = true;
    });
    if (navigationStore.activeRouteName !== 'Initial') {
      splashScreen.hide();
    }
    AppStateService.init();
  }

  /** The phone's back button. True when a screen was closed, false when the app itself is to be left. */
  handleHardwareBackPress = (): boolean => {
    const { navigationStore } = this.stores;
    const { key, routeName } = navigationStore.getActiveRoute();
    if (BOTTOM_ROUTES.includes(routeName)) {
      return false;
    }
    navigationStore.dispatch(backAction(key));
    return true;
  };

  /** Whether the app was started, and not only its own logic anew, as after a change of the language. */
  private async isNewProcess(): Promise<boolean> {
    const mark = await appRestart.getProcessMark();
    const lastMark = await storage.read(APP_LOADED_TIMESTAMP_STORAGE_KEY).catch(() => undefined);
    if (mark !== undefined && mark === lastMark) {
      return false;
    }
    if (mark !== undefined) {
      storage.write(APP_LOADED_TIMESTAMP_STORAGE_KEY, mark).catch(() => {});
    }
    return true;
  }
}
