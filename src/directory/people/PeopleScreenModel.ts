import { reaction, when } from 'mobx';
import { ScreenModel } from '../../app/ScreenModel';

/** Brings the team up to date with each visit, and after people were invited from here. */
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

  /** What is being loaded already may have been asked for before the invitation. */
  private loadAgain(): void {
    this.untilGone(when(() => !this.stores.peopleStore.isLoading, this.load));
  }
}
