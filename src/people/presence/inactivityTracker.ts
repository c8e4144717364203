import { AppStateService } from '../../app/events/AppStateService';
import { Model, observed } from '../../app/state/model';
import type { CallsStore } from '../../calls/CallsStore';
import type { UserStore } from '../user/UserStore';

/** The user counts as away while the app is in the background, unless there is an active call. */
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
