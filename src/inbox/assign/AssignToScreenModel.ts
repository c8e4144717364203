import type { Addr } from 'core-client';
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
  private readonly asked = new Set<Addr | null>();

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
    if (this.asked.has(person.jid)) {
      // Duplicate: without a connection nothing is to be seen for a while, and the user taps again.
      return;
    }
    this.asked.add(person.jid);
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
      this.asked.delete(person.jid);
    }
  };
}
