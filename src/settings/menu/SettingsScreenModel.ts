/*
 * Handles the presses on the main settings screen. A status toggle goes through a SettingSaver,
 * which reads and writes the user's global presence and sends the status through the user store.
 * The other handlers navigate, open a link or log out. Logging out runs inside
 * askBeforeLosingUnsent, so its callback holds both the logout and the move to the first screen.
 */
import { HELP_CENTER_URL, LOAD_STATES, PRESENCE_STATUS, type PresenceStatus } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { askBeforeLosingUnsent } from '../../messaging/unsent/askBeforeLosingUnsent';
import type { PersonGlobalPresence } from '../../people/presence/PersonGlobalPresence';
import { SettingSaver } from '../../people/user/SettingSaver';
import { openUrl } from '../../platform/links/openUrl';
import { DeepLinkService } from '../../shell/links/DeepLinkService';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { navigateAction, resetAction } from '../../shell/navigation/navigationActions';

export class SettingsScreenModel extends NavigatingScreenModel {
  /**
   * The callbacks look up the presence when they are called, not when the model is built, so they
   * work on the person the user store holds at that moment.
   */
  private readonly statusSaver = new SettingSaver<PresenceStatus>({
    get: () => this.globalPresence.presence,
    set: (status) => {
      this.globalPresence.presence = status;
    },
    send: (status) => this.stores.userStore.setPresenceStatus(status),
  });

  get isStatusLoaded(): boolean {
    return this.globalPresence.loadState === LOAD_STATES.LOADED;
  }

  private get globalPresence(): PersonGlobalPresence {
    return this.stores.userStore.person.globalPresence;
  }

  onOptionStatusToggle = (): void => {
    const { AVAILABLE, AWAY } = PRESENCE_STATUS;
    // Before loading, the present status is not known, so there is nothing reliable to flip.
    if (this.isStatusLoaded) {
      // The target is worked out from the store at each press: an available user becomes away, and
      // a user in whatever other status becomes available.
      this.statusSaver.change(this.stores.userStore.isAvailable ? AWAY : AVAILABLE);
    }
  };

  onOptionPersonalSettingsPress = (): void => this.navigation.navigate('PersonalSettings');

  onOptionManageCompanyPress = (): void => {
    // The press handler returns nothing, so a rejection has to be dealt with here or it would go
    // unhandled.
    DeepLinkService.openAccountSettings().catch((error) => handleApiError({ error }));
  };

  onOptionReferPress = (): void => this.navigation.navigate('AddFreeCredit');

  onOptionHelpCenterPress = (): void => void openUrl(HELP_CENTER_URL);

  /** The first screen comes at once, whether or not the service can be told. */
  onOptionLogoutPress = (): void =>
    askBeforeLosingUnsent(() => {
      this.stores.userStore.logout();
      this.navigation.dispatch(resetAction(navigateAction('Initial')));
    });
}
