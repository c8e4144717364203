import { AppStateService } from '../../app/events/AppStateService';
import { Model, observed } from '../../app/state/model';
import type { CallsStore } from '../../calls/CallsStore';
import type { UserStore } from '../user/UserStore';

/** While the app is out of sight its user counts as away, unless a call goes on here. */
class InactivityTracker extends Model {
  @observed accessor isInactive = false;

  init(userStore: UserStore, callsStore: CallsStore): void {
    AppStateService.onBackground(() => {
      if (!this.isInactive && !callsStore.activeCall?.isConnectedToThisDevice) {
        this.isInactive = true;
        userStore.sendPresenceInactivityUpdate(true);
      }
    });
    AppStateService.onForeground(() => {
      if (this.isInactive) {
        this.isInactive = false;
        userStore.sendPresenceInactivityUpdate(false);
      }
    });
  }
}

export const inactivityTracker = new InactivityTracker();
