/*
 * Turns a selection of people into an open conversation or a running call. A confirmed selection
 * and a picked customer-service group both go through `create`, which branches on `isCall` and on
 * the number of people. `creatingConvInProgress` is shared by these paths: it blocks a second
 * start and drives the button's progress display. Since the user can leave the screen during any
 * of the network steps, the group and call paths look at `navigation.isLeft` between them and take
 * back a group nobody waits for.
 */
import type { Addr } from 'core-client';
import { Keyboard } from 'react-native';
import { handleApiError } from '../../app/errors/apiErrors';
import { deferredAlert } from '../../app/errors/deferredAlert';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { getChatClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import { ActiveCallGuard } from '../../calls/options/ActiveCallGuard';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { createNewOneToOneConversationWithInvite } from '../../messaging/conversations/createNewOneToOneConversationWithInvite';
import { Contact } from '../../people/contacts/Contact';
import type { Csg } from '../../people/groups/Csg';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import { CONVERSATION_MODE } from '../list/conversationMode';
import type { Candidate } from '../peopleSelector/Candidate';
import { callTogether } from './callTogether';
import { dissolveGroup } from './dissolveGroup';

/** Opens the chat with the one chosen person, or creates a group of several. */
export class CreateConversationModel extends NavigatingScreenModel {
  @observed accessor selectedUsers: readonly Candidate[] = [];
  @observed accessor creatingConvInProgress = false;

  readonly activeCallGuard = new ActiveCallGuard();

  protected override get entered() {
    return this.selectedUsers.length;
  }

  get isCall(): boolean {
    return this.navigation.params.conversationMode === CONVERSATION_MODE.NEW_CALL;
  }

  /**
   * A call needs at least two chosen people, a chat one: with one person selected this is false
   * for a call (1 > 1) and true for a chat (1 > 0).
   */
  get hasSelectedPeople(): boolean {
    return this.selectedUsers.length > (this.isCall ? 1 : 0);
  }

  /**
   * An arrow property, like the other handlers here, because the screen passes them on detached
   * from the model and `this` must still be bound.
   */
  selectedPeopleListChanged = (people: readonly Candidate[]): void => {
    this.selectedUsers = people;
  };

  /** Creates a group with the customer-service group's members, without changing the selection. */
  csgSelected = ({ people }: Csg): Promise<void> =>
    this.create(people.filter(({ jid }) => jid !== this.stores.userStore.jid));

  conversationSelected = (conversation: Conversation): void => {
    Keyboard.dismiss();
    this.navigation.navigate('Conversation', { conversation });
  };

  createConversation = (): Promise<void> => this.create(this.selectedUsers);

  private async create(people: readonly Candidate[]): Promise<void> {
    // Covers the time until the awaited work ends, so that a second tap can't create a second
    // group.
    if (this.creatingConvInProgress) {
      return;
    }
    Keyboard.dismiss();
    const [first, ...others] = people;
    if (!first) {
      // A customer-service group may have no other member than the user.
      const { errorCreateCall, errorCreateConversation, errorTitle } = commonMessages;
      const text = this.isCall ? errorCreateCall : errorCreateConversation;
      deferredAlert(intl.formatMessage(errorTitle), intl.formatMessage(text));
      return;
    }
    if (this.isCall) {
      // The call runs from the guard's callback and isn't awaited here, so `createConversation`
      // can resolve before the call exists. `call` therefore catches its own errors.
      this.activeCallGuard.checkForActiveCall(() => this.call(people));
      return;
    }
    this.creatingConvInProgress = true;
    // One person leaves `others` empty and leads to `openChat`; two or more lead to a new group.
    const conversation = await (others.length
      ? this.createNewGroupConversation(people)
      : this.openChat(first));
    if (conversation && !this.isGone) {
      // It stays in progress: this screen is gone when the user goes back.
      this.navigation.navigate('Conversation', { conversation });
    } else {
      this.creatingConvInProgress = false;
    }
  }

  private async call(people: readonly Candidate[]): Promise<void> {
    // Set here and not in `create`, so that no progress shows while the guard still holds the call
    // back.
    this.creatingConvInProgress = true;
    try {
      // Passed as a function, so that `callTogether` reads the present state after each wait and
      // not the one from the start.
      const call = await callTogether(people, () => this.navigation.isLeft);
      if (call) {
        this.navigation.navigate('Call', { callId: call.id });
      }
    } catch (error) {
      this.creatingConvInProgress = false;
      const message = intl.formatMessage(commonMessages.errorCreateCall);
      handleApiError({ error, message, errorHandled: this.navigation.isLeft });
    }
  }

  /** Undefined when the invitation fails, which shows its own alert. */
  private async openChat(person: Candidate): Promise<Conversation | undefined> {
    // A contact's number may have passed to somebody else.
    const jid = person instanceof Contact ? undefined : person.jid;
    const held = jid && this.stores.conversationsStore.getConversationByJid(jid);
    // A failure becomes undefined, which lets `create` reset the progress flag instead of
    // rejecting.
    return held || createNewOneToOneConversationWithInvite({ person }).catch(() => undefined);
  }

  /** Undefined when there is nobody to add, or the user has called it off meanwhile. */
  private async createNewGroupConversation(people: readonly Candidate[]): Promise<Conversation | undefined> {
    const { conversationsStore, userStore } = this.stores;
    let group: Conversation | undefined;
    try {
      // The group starts empty because the invitations need its address. Members are added only
      // once it is known who can join.
      group = await conversationsStore.initOutgoingConversation([]);
      const to = group.jid!.bare;
      // If the user has left by now, nobody is invited and the empty list leads to archiving. No
      // occupants need removing at this point, as none have been added.
      const members = this.navigation.isLeft ? [] : await this.invite(people, to);
      if (!members.length) {
        await conversationsStore.archiveConversation(group);
        return undefined;
      }
      const chat = await getChatClient();
      await chat.changeOccupants(
        members.map((jid) => ({ jid, affiliation: 'member' })),
        { to, from: userStore.jid },
      );
      // The user may have left while the members were being added. They are in the group now, so
      // archiving alone wouldn't do: `dissolveGroup` removes them first.
      if (this.navigation.isLeft) {
        await dissolveGroup(group, members);
        return undefined;
      }
    } catch (error) {
      const message = intl.formatMessage(commonMessages.errorCreateConversation);
      handleApiError({ error, message, errorHandled: this.navigation.isLeft });
    }
    // Undefined if creating the group itself failed. After a later failure the group is already
    // assigned, so `create` still opens it.
    return group;
  }

  /** Invites people who are not in the team. Yields the addresses of all who can become members now. */
  private async invite(people: readonly Candidate[], groupConversationJid: Addr): Promise<Addr[]> {
    const { inviteStore, userStore } = this.stores;
    const failed = await inviteStore.inviteToConversation({
      people,
      groupConversationJid,
      excludeTeammates: true,
    });
    // `includes` compares by identity, so `failed` has to hold the same objects as `people`. A
    // contact without a `conversationPerson` has no address yet and drops out through the empty
    // array.
    const jids = people
      .filter((person) => !failed.includes(person))
      .flatMap((person) => (person instanceof Contact ? person.conversationPerson : person)?.jid ?? []);
    // A colleague and a contact that resolves to the same colleague yield one address twice; the
    // set keeps one. The user's own address is taken out as well.
    return [...new Set(jids)].filter((jid) => jid !== userStore.jid);
  }
}
