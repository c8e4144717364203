import { handleApiError } from '../../app/errors/apiErrors';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { observed } from '../../app/state/model';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { CallUiManager } from '../bar/CallUiManager';
import type { TransferTarget } from './TransferTarget';

/** Transfers a call to the target that is chosen on the current tab. */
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
      // The call's own screen shows that it has ended.
      this.navigation.goBack();
      return;
    }
    this.isTransferring = true;
    try {
      await call.transfer(target.destination);
      EventBus.emit(appEventNames.CALL_TRANSFERRED, { destination: target.name });
      this.navigation.goBack();
      // Race: going back also closes the screen of a call that has begun to ring meanwhile, so it is shown again.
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
