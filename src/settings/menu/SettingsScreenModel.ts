import { HELP_CENTER_URL, LOAD_STATES, PRESENCE_STATUS } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { ScreenModel } from '../../app/ScreenModel';
import { openUrl } from '../../platform/openUrl';
import { DeepLinkService } from '../../shell/links/DeepLinkService';
import { navigateAction, resetAction } from '../../shell/navigation/navigationActions';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';

export class SettingsScreenModel extends ScreenModel {
  private readonly navigation: ScreenNavigation;

  constructor(navigation: ScreenNavigation) {
    super();
    this.navigation = navigation;
  }

  get isStatusLoaded(): boolean {
    return this.stores.userStore.person.globalPresence.loadState === LOAD_STATES.LOADED;
  }

  onOptionStatusToggle = async (): Promise<void> => {
    const { userStore } = this.stores;
    if (!this.isStatusLoaded) {
      return;
    }
    const { AVAILABLE, AWAY } = PRESENCE_STATUS;
    try {
      await userStore.setPresenceStatus(userStore.isAvailable ? AWAY : AVAILABLE);
    } catch (error) {
      handleApiError({ error });
    }
  };

  onOptionPersonalSettingsPress = (): void => this.navigation.navigate('PersonalSettings');

  onOptionManageCompanyPress = (): void => {
    DeepLinkService.openAccountSettings().catch((error) => handleApiError({ error }));
  };

  onOptionReferPress = (): void => this.navigation.navigate('AddFreeCredit');

  onOptionHelpCenterPress = (): void => void openUrl(HELP_CENTER_URL);

  /** The first screen comes at once, whether or not the service can be told. */
  onOptionLogoutPress = (): void => {
    this.stores.userStore.logout();
    this.navigation.dispatch(resetAction(navigateAction('Initial')));
  };
}
