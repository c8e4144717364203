import { reaction, when } from 'mobx';
import { ScreenModel } from '../../app/ScreenModel';

/** Reloads the team with each visit, and after an invitation from here. */
export class PeopleScreenModel extends ScreenModel {
  protected override onShown(): void {
    this.load();
    this.untilGone(reaction(this.isInviting, (isInviting) => !isInviting && this.loadAgain()));
  }

  private isInviting = (): boolean => {
    const { isRouteInStack } = this.stores.navigationStore;
    return isRouteInStack('InvitePeople') || isRouteInStack('InviteContacts');
  };

  private load = (): void => {
    this.stores.peopleStore.getPeople().catch(() => {});
  };

  /** Stale response: a load that is running may have started before the invitation. */
  private loadAgain(): void {
    this.untilGone(when(() => !this.stores.peopleStore.isLoading, this.load));
  }
}
