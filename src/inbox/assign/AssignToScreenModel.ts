import { handleApiError } from '../../app/errors/apiErrors';
import { isConflict } from '../../app/errors/conflict';
import { observed } from '../../app/state/model';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { Person } from '../../people/team/Person';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

/** Assigns a customer's conversation: to the user at once, to a teammate as a suggestion. */
export class AssignToScreenModel extends NavigatingScreenModel<'csgConversation'> {
  @observed accessor searchText = '';
  private readonly seen = this.navigation.params.seen ?? this.conversation.seen;
  private isAsked = false;

  private get conversation(): CsgConversation {
    return this.navigation.original('csgConversation');
  }

  get user(): Person {
    const { peopleStore, userStore } = this.stores;
    return peopleStore.getPersonByJid(userStore.jid);
  }

  /** The user is always the first, whatever the search. */
  get people(): Person[] {
    const { csgStore, peopleStore } = this.stores;
    const text = this.searchText.toLowerCase();
    const found = peopleStore.filterPeople(csgStore.getPeopleInCsg(this.conversation), {
      name: text,
      email: text,
    });
    return [this.user, ...found.filter(({ jid }) => jid !== this.user.jid)];
  }

  updateSearchText = (text: string): void => {
    this.searchText = text;
  };

  resetSearchText = (): void => this.updateSearchText('');

  onPersonPress = async (person: Person): Promise<void> => {
    const { csgConversationsStore } = this.stores;
    const { conversation } = this;
    if (this.isAsked) {
      // Race: both would be asked, and whoever was tapped first get it, or nobody know who has.
      return;
    }
    this.isAsked = true;
    try {
      await (person.jid === this.user.jid
        ? csgConversationsStore.assignConversation(conversation, this.seen)
        : csgConversationsStore.suggestConversation(conversation, person, this.seen));
      this.navigation.goBackWhenDone();
    } catch (error) {
      handleApiError({ error });
      if (isConflict(error)) {
        // Whoever still wants it begins with what has become of the conversation.
        this.navigation.goBackWhenDone();
      }
    } finally {
      this.isAsked = false;
    }
  };
}
