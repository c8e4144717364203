import { reaction, when } from 'mobx';
import { Keyboard } from 'react-native';
import { handleApiError } from '../../app/errors/apiErrors';
import { whenDrawn } from '../../app/events/whenDrawn';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { getFocusedField } from '../../platform/device/focusedField';
import { actionSheet } from '../../platform/dialogs/actionSheet';
import { interactions } from '../../platform/lifecycle/interactions';
import { fromOutsideAction, navigateAction, setParamsAction } from '../../shell/navigation/navigationActions';
import type { Call } from '../call/Call';

/** Brings the call screen up when somebody calls, whatever the user is doing, and leads back to calls that go on. */
class UiManager extends StoreAwareModel {
  private stopFollowing = () => {};

  init(): void {
    this.destroy();
    // Of several ringing calls the first one is shown.
    this.stopFollowing = reaction(
      () => this.stores.callsStore.ringingCalls[0],
      (call) => call && this.showCallView(call, true),
      { fireImmediately: true },
    );
  }

  destroy(): void {
    this.stopFollowing();
  }

  showCallView(call: Call, hasRung = false): void {
    const { navigationStore } = this.stores;
    const { id: callId } = call;
    const { key, routeName } = navigationStore.getActiveRoute();
    const field = getFocusedField();
    if (hasRung && field) {
      this.writeOnAfter(call, key, field);
    }
    Keyboard.dismiss();
    // It would lie over the call, and take the tap that answers.
    actionSheet.close();
    if (routeName !== 'Call') {
      navigationStore.dispatch(fromOutsideAction(navigateAction('Call', { callId })));
    } else if (!hasRung) {
      navigationStore.dispatch(setParamsAction(key, { callId }));
    }
  }

  /** A call that wasn't taken leaves the user in the field in which it has interrupted them. */
  private async writeOnAfter(call: Call, routeKey: string, field: { focus(): void }): Promise<void> {
    await when(() => !call.isCallingIncoming);
    await whenDrawn();
    interactions.runAfter(() => {
      if (call.wasMissed && this.stores.navigationStore.getActiveRoute().key === routeKey) {
        field.focus();
      }
    });
  }

  showActiveCallsView(): void {
    Keyboard.dismiss();
    this.stores.navigationStore.dispatch(fromOutsideAction(navigateAction('ActiveCalls')));
  }

  /** Done when a call on hold goes on. */
  onActiveCallTopBarPress = async (): Promise<void> => {
    const { callsStore } = this.stores;
    const { activeCall, callsOnHold, unansweredCall } = callsStore;
    const [call, ...others] = activeCall ? [activeCall, ...callsOnHold] : callsOnHold;
    if (!activeCall && unansweredCall) {
      this.showCallView(unansweredCall);
    } else if (call && others.length === 0) {
      await this.returnTo(call);
    } else {
      this.showActiveCallsView();
    }
  };

  async returnTo(call: Call): Promise<void> {
    this.showCallView(call);
    try {
      await this.stores.callsStore.switchTo(call);
    } catch (error) {
      handleApiError({ error, errorHandled: call.hasEnded });
    }
  }
}

export const CallUiManager = new UiManager();
