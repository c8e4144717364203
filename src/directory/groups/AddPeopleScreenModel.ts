import type { Addr } from 'core-client';
import { Keyboard } from 'react-native';
import { handleApiError } from '../../app/errors/apiErrors';
import { getChatClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import type { Candidate } from '../../conversations/peopleSelector/Candidate';
import { GroupScreenModel } from './GroupScreenModel';

/** Brings more people into a group; who is not of the team is invited. */
export class AddPeopleScreenModel extends GroupScreenModel {
  @observed accessor selectedPeople: readonly Candidate[] = [];
  @observed accessor submitInProgress = false;

  /** Another try must not invite them once more. */
  private readonly invited = new Set<Candidate>();

  get hasSelectedPeople(): boolean {
    return this.selectedPeople.length > 0;
  }

  /** Whoever is in the group already, or is just being removed from it. */
  get filteredJids(): Addr[] {
    return this.conversation.people.map(({ jid }) => jid);
  }

  selectedPeopleListChanged = (people: readonly Candidate[]): void => {
    this.selectedPeople = people;
  };

  addPeople = async (): Promise<void> => {
    if (this.submitInProgress) {
      return;
    }
    Keyboard.dismiss();
    this.submitInProgress = true;
    try {
      await this.inviteAndAdd(this.selectedPeople, this.conversation.jid!.bare);
      if (this.navigation.isOnTop) {
        this.goBack();
      }
    } catch (error) {
      handleApiError({ error });
      this.submitInProgress = false;
    }
  };

  private async inviteAndAdd(people: readonly Candidate[], to: Addr): Promise<void> {
    const { inviteStore, userStore } = this.stores;
    const failed = await inviteStore.inviteToConversation({
      people: people.filter((person) => !this.invited.has(person)),
      groupConversationJid: to,
      excludeTeammates: true,
    });
    for (const person of people.filter((one) => !failed.includes(one))) {
      this.invited.add(person);
    }
    // Who could not be invited may have no address yet.
    const members = people.flatMap(({ jid }) => (jid ? [{ jid, affiliation: 'member' as const }] : []));
    if (members.length > 0) {
      const chat = await getChatClient();
      await chat.changeOccupants(members, { to, from: userStore.jid });
    }
  }
}
