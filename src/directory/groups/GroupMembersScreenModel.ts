/*
 * Supplies a group's members in name order and opens the screens for adding people and for one
 * person's details.
 */
import { sortByKey } from '../../app/sortByKey';
import type { ConversationOccupant } from '../../messaging/conversations/ConversationOccupant';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import { GroupScreenModel } from './GroupScreenModel';

export class GroupMembersScreenModel extends GroupScreenModel {
  get orderedPeopleList(): ConversationOccupant[] {
    return sortByKey(this.conversation.usersInGroup, ({ data }) => data.name.toLowerCase());
  }

  get isGuest(): boolean {
    return this.stores.userStore.userIsGuest;
  }

  addPeoplePress = (): void => this.navigation.navigate('AddPeople', { conversation: this.conversation });

  onPeopleListItemPress(member: ConversationPerson): void {
    // A guest's press does nothing here, whatever the row allows.
    if (!this.isGuest) {
      this.navigation.navigate('PersonDetails', {
        conversationPerson: member,
        conversation: this.conversation,
      });
    }
  }
}
