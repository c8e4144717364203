import { reaction } from 'mobx';
import { ScreenModel } from '../../app/ScreenModel';

/** Brings the team up to date with each visit, and after people were invited from here. */
export class PeopleScreenModel extends ScreenModel {
  protected override onShown(): void {
    const { navigationStore } = this.stores;
    this.load();
    this.untilGone(
      reaction(
        () =>
          navigationStore.isRouteInStack('InvitePeople') || navigationStore.isRouteInStack('InviteContacts'),
        (isInviting) => !isInviting && this.load(),
      ),
    );
  }

  private load(): void {
    this.stores.peopleStore.getPeople().catch(() => {});
  }
}
