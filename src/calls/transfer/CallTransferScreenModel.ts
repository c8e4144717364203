import { handleApiError } from '../../app/errors/apiErrors';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { observed } from '../../app/state/model';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { CallUiManager } from '../bar/CallUiManager';
import type { TransferTarget } from './TransferTarget';

/** Hands a call over to what is chosen on the tab in view. */
export class CallTransferScreenModel extends NavigatingScreenModel {
  /** The choice of each tab. */
  @observed accessor target: Readonly<Record<number, TransferTarget | undefined>> = {};
  @observed accessor currentTabIndex = 0;
  private isTransferring = false;

  get currentTarget(): TransferTarget | undefined {
    return this.target[this.currentTabIndex];
  }

  onTabChange = (index: number): void => {
    this.currentTabIndex = index;
  };

  onTargetChanged(tabIndex: number, target: TransferTarget | undefined): void {
    this.target = { ...this.target, [tabIndex]: target };
  }

  transfer = async (): Promise<void> => {
    const target = this.currentTarget;
    if (!target || this.isTransferring) {
      return;
    }
    const call = this.stores.callsStore.getCallById(this.navigation.params.callId ?? '');
    if (!call) {
      // The screen below says so.
      this.navigation.goBack();
      return;
    }
    this.isTransferring = true;
    try {
      await call.transfer(target.destination);
      EventBus.emit(appEventNames.CALL_TRANSFERRED, { destination: target.name });
      this.navigation.goBack();
      // With this screen those above it are closed, such as that of somebody who has called meanwhile.
      const [ringing] = this.stores.callsStore.ringingCalls;
      if (ringing) {
        CallUiManager.showCallView(ringing);
      }
    } catch (error) {
      handleApiError({ error });
    } finally {
      this.isTransferring = false;
    }
  };
}
