import type { Addr } from 'core-client';
import { Keyboard } from 'react-native';
import { handleApiError } from '../../app/errors/apiErrors';
import { getChatClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import type { Candidate } from '../../conversations/peopleSelector/Candidate';
import { GroupScreenModel } from './GroupScreenModel';

/** Adds people to a group. Those who are not in the team are invited. */
export class AddPeopleScreenModel extends GroupScreenModel {
  @observed accessor selectedPeople: readonly Candidate[] = [];
  @observed accessor submitInProgress = false;

  /** Duplicate: a retry must not invite them again. */
  private readonly invited = new Set<Candidate>();

  get hasSelectedPeople(): boolean {
    return this.selectedPeople.length > 0;
  }

  protected override get entered() {
    return this.selectedPeople.length;
  }

  /** Members of the group, and those who are just being removed. */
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
      this.navigation.goBackWhenDone();
    } catch (error) {
      handleApiError({ error });
    }
    this.submitInProgress = false;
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
    // After a failed invitation a person may have no address yet.
    const members = people.flatMap(({ jid }) => (jid ? [{ jid, affiliation: 'member' as const }] : []));
    if (members.length > 0) {
      const chat = await getChatClient();
      await chat.changeOccupants(members, { to, from: userStore.jid });
    }
  }
}
