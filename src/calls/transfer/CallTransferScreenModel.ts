/*
 * Each tab reports its choice through onTargetChanged, which files it under the tab's index, and
 * currentTarget reads back the one for the tab in view. transfer sends the call there, announces
 * it and goes back. Meanwhile, a watch set up in onShown leaves the screen as soon as the call has
 * ended.
 */
import { when } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { observed } from '../../app/state/model';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { Call } from '../call/Call';
import type { TransferTarget } from './TransferTarget';

/** Transfers a call to the target that is chosen on the current tab. */
export class CallTransferScreenModel extends NavigatingScreenModel {
  /** The choice of each tab. */
  @observed accessor target: Readonly<Record<number, TransferTarget | undefined>> = {};
  @observed accessor currentTabIndex = 0;

  private get call(): Call | undefined {
    return this.stores.callsStore.calls.get(this.navigation.params.callId ?? '');
  }

  /** When the call is over, its own screen, below, shows it. */
  protected override onShown(): void {
    this.untilGone(
      when(
        () => !!this.call?.hasEnded,
        () => this.navigation.goBack(),
      ),
    );
  }

  get currentTarget(): TransferTarget | undefined {
    return this.target[this.currentTabIndex];
  }

  onTabChange = (index: number): void => {
    this.currentTabIndex = index;
  };

  /**
   * Replaces the record by a copy with one entry changed, so the other tabs keep their choices.
   * Without a target, the tab's entry becomes undefined, and transfer does nothing there.
   */
  onTargetChanged(tabIndex: number, target: TransferTarget | undefined): void {
    this.target = { ...this.target, [tabIndex]: target };
  }

  transfer = async (): Promise<void> => {
    const { call, currentTarget: target } = this;
    if (!call || call.hasEnded || !target) {
      return;
    }
    try {
      await call.transfer(target.destination);
      EventBus.emit(appEventNames.CALL_TRANSFERRED, { destination: target.name });
      this.navigation.goBack();
    } catch (error) {
      // The screen stays open with its choice kept, so the user can try again.
      handleApiError({ error, errorHandled: call.hasEnded });
    }
  };
}
