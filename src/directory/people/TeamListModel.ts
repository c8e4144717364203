/*
 * Supplies the team list with its people and invitations, and carries out what is pressed in it.
 * The lists are getters over `peopleStore`, so the model holds no copy of them. Presses either
 * navigate or open an action sheet, whose callbacks run later, when an option is chosen. The two
 * requests on an invitation go through `attempt`, which turns a failure into a call of
 * `handleApiError`.
 */
import { Keyboard } from 'react-native';
import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import type { TeamInvitation } from '../../people/team/PeopleStore';
import type { Person } from '../../people/team/Person';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { inviteFromContacts } from '../invitations/inviteFromContacts';
import { invitePeopleMessages } from '../invitations/texts';
import { teamListMessages } from './texts';

/** The team, and for admins the invitations to it. */
export class TeamListModel extends NavigatingScreenModel {
  get people(): readonly Person[] {
    return this.stores.peopleStore.people;
  }

  /** Nobody is loaded yet. A failed load is retried soon. */
  get isLoading(): boolean {
    const { isLoaded, people } = this.stores.peopleStore;
    // People left from an earlier load count as loaded, so an error or a further page doesn't
    // bring the waiting state back.
    return !people.length && !isLoaded;
  }

  get canInvite(): boolean {
    return this.stores.userStore.isAdmin;
  }

  get invitations(): readonly TeamInvitation[] {
    return this.stores.peopleStore.invitations;
  }

  onPersonPress(conversationPerson: Person): void {
    Keyboard.dismiss();
    this.navigation.navigate('PersonDetails', { conversationPerson });
  }

  showInviteOptions = (): void => {
    Keyboard.dismiss();
    const { formatMessage } = intl;
    // Returns a callback rather than navigating: `invite('email')` is evaluated while the menu is
    // built, and the inner function runs on the choice.
    const invite = (inviteBy: string) => () =>
      this.navigation.navigate('InvitePeople', { transition: 'modal', inviteBy, inviteMode: 'invite' });
    showActionSheet(
      [
        { text: formatMessage(teamListMessages.invitePeopleOptionsEmail), callback: invite('email') },
        { text: formatMessage(teamListMessages.invitePeopleOptionsSms), callback: invite('sms') },
        {
          text: formatMessage(teamListMessages.invitePeopleOptionsContacts),
          callback: () => inviteFromContacts(this.navigation),
        },
        { text: formatMessage(commonMessages.cancel), cancel: true },
      ],
      formatMessage(teamListMessages.invitePeopleOptionsTitle),
    );
  };

  /** The menu that resends or withdraws an invitation. */
  showInvitationOptions(invitation: TeamInvitation): void {
    const { inviteStore, notificationsStore, peopleStore } = this.stores;
    Keyboard.dismiss();
    showActionSheet([
      {
        text: intl.formatMessage(teamListMessages.invitedPeopleOptionsResend),
        callback: () =>
          attempt(async () => {
            // The notification follows the await, so a rejected request skips it and ends in
            // `attempt`.
            await inviteStore.resendInvite(invitation);
            notificationsStore.addTextNotification(
              intl.formatMessage(invitePeopleMessages.notificationInviteSuccess),
            );
          }),
      },
      {
        text: intl.formatMessage(teamListMessages.invitedPeopleOptionsRemove),
        callback: () =>
          attempt(async () => {
            await inviteStore.cancelInvite(invitation);
            // Runs after the withdrawal has succeeded; on a failure the invitation stays listed.
            // The list is read again here, so that invitations added during the request are kept.
            peopleStore.invitations = peopleStore.invitations.filter(({ id }) => id !== invitation.id);
          }),
      },
      { text: intl.formatMessage(commonMessages.cancel), cancel: true },
    ]);
  }
}

async function attempt(request: () => Promise<void>): Promise<void> {
  try {
    // The await is what brings a rejection into the `catch`; a promise returned without it would
    // pass by.
    await request();
  } catch (error) {
    handleApiError({ error });
  }
}
