import { ScreenModel } from '../../app/ScreenModel';

/** Each visit brings the team up to date. */
export class PeopleScreenModel extends ScreenModel {
  protected override onShown(): void {
    this.stores.peopleStore.getPeople().catch(() => {});
  }
}
