import { CallRoutingScreenModel } from '../CallRoutingScreenModel';

/** Which number the user sees on the calls that the service forwards. */
export class CallerIdIncomingScreenModel extends CallRoutingScreenModel {
  get shownNumber(): string | undefined {
    return this.settings?.incoming.firstAction.show;
  }

  updateCallSettingsData = (show: string): Promise<boolean> =>
    this.change(({ incoming }) => {
      incoming.firstAction.show = show;
    });

  protected override async loadMore(): Promise<void> {
    const { userStore, virtualNumbersStore } = this.stores;
    await virtualNumbersStore.getVirtualNumbers(userStore.id!);
  }
}
