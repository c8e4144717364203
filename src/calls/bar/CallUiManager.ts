import type { Addr } from 'core-client';
import { observe } from 'mobx';
import { Keyboard } from 'react-native';
import { handleApiError } from '../../app/errors/apiErrors';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { navigateAction, setParamsAction } from '../../shell/navigation/navigationActions';

/** Brings the call screen up when somebody calls, whatever the user is doing, and leads back to calls that go on. */
class UiManager extends StoreAwareModel {
  private observeCallsDisposer = () => {};

  init(): void {
    this.destroy();
    const { ringingCallJids } = this.stores.callsStore;
    this.observeCallsDisposer = observe(ringingCallJids, ({ name, type }) => {
      if (type === 'delete') {
        // The next one has waited behind it.
        this.showLongestRinging();
      } else if (ringingCallJids.size === 1) {
        this.showCallView(name as Addr);
      }
    });
    this.showLongestRinging();
  }

  destroy(): void {
    this.observeCallsDisposer();
  }

  showCallView(recipientJid: Addr): void {
    const { navigationStore } = this.stores;
    Keyboard.dismiss();
    const { key, routeName } = navigationStore.getActiveRoute();
    navigationStore.dispatch(
      routeName === 'Call'
        ? setParamsAction(key, { recipientJid })
        : navigateAction('Call', { recipientJid }),
    );
  }

  showActiveCallsView(): void {
    Keyboard.dismiss();
    this.stores.navigationStore.dispatch(navigateAction('ActiveCalls'));
  }

  onActiveCallTopBarPress = (): void => {
    const { activeCall, callsOnHold, unansweredCall } = this.stores.callsStore;
    const [held, ...others] = callsOnHold;
    if (!activeCall && unansweredCall) {
      this.showCallView(unansweredCall.jid);
    } else if (!activeCall && held && others.length === 0) {
      held.resume().catch((error) => handleApiError({ error }));
      this.showCallView(held.jid);
    } else if (!activeCall || held) {
      this.showActiveCallsView();
    } else {
      this.showCallView(activeCall.jid);
    }
  };

  private showLongestRinging(): void {
    const [longest] = [...this.stores.callsStore.ringingCallJids].sort(([, one], [, other]) => one - other);
    if (longest) {
      this.showCallView(longest[0]);
    }
  }
}

export const CallUiManager = new UiManager();
