/*
 * Decides who is shown on the details screen, which ways to reach or manage them are offered, and
 * what a press does. The route's params name the person: `userToRender` picks the user, the
 * contact or the conversation person, and the name, details and permissions follow from it.
 * Starting a chat spans several steps: `creatingConvInProgress` is set by the press and cleared by
 * an error, by another screen on top or by the end of the transition. The group actions need a
 * route that also carries a conversation.
 */
import { compareStructural, computed, untracked } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { appEventNames, EventBus } from '../../app/events/eventBus';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { observed } from '../../app/state/model';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { createNewOneToOneConversationWithInvite } from '../../messaging/conversations/createNewOneToOneConversationWithInvite';
import { PinMode } from '../../onboarding/PinMode';
import { requestNumberPin } from '../../onboarding/pin/requestNumberPin';
import type { AnyPerson } from '../../people/AnyPerson';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import { Contact } from '../../people/contacts/Contact';
import { isUserOfService } from '../../people/contacts/isUserOfService';
import type { UserStore } from '../../people/user/UserStore';
import { phoneContacts } from '../../platform/contacts/phoneContacts';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { removeFromGroup } from '../groups/removeFromGroup';
import { detailsOf, type PersonDetails } from './personDetails';

const { TRANSITION_END } = appEventNames;

/** The details of a colleague, customer, contact or the user, with the ways to reach them. */
export class PersonDetailsScreenModel extends NavigatingScreenModel {
  /** The conversation with the person is being created. */
  @observed accessor creatingConvInProgress = false;
  @observed accessor confirmLeaveConversationDialogVisible = false;
  @observed accessor callOptionsDialogVisible = false;

  /** The same person in the phone's address book. */
  readonly relatedContact: Contact | undefined;

  constructor(navigation: ScreenNavigation) {
    super(navigation);
    // Needs the stores and the route, hence after `super`. Looked up once, so the entry stays the
    // same for the life of the model.
    this.relatedContact = this.getRelatedContact();
  }

  protected override onShown(): void {
    // For a screen that goes before the transition ends: otherwise the listener set in
    // `onChatClick` would outlive it.
    this.untilGone(() => EventBus.off(TRANSITION_END, this.onCreateConversationEnd));
  }

  // The person

  get contact(): Contact | undefined {
    return this.navigation.original('contact') ?? undefined;
  }

  get conversationPerson(): ConversationPerson | undefined {
    const person = this.navigation.original('conversationPerson') as ConversationPerson | undefined;
    return person ?? this.contact?.conversationPerson ?? undefined;
  }

  get isUserItself(): boolean {
    const { isUserItself } = this.navigation.params;
    const { jid } = this.stores.userStore;
    // The check for a jid keeps two missing ones from counting as equal, which would turn an
    // unknown person into the user.
    return !!isUserItself || (!!jid && jid === this.conversationPerson?.jid);
  }

  get userToRender(): UserStore | AnyPerson | undefined {
    return this.isUserItself ? this.stores.userStore : (this.contact ?? this.conversationPerson);
  }

  get name(): string {
    const { userToRender } = this;
    return (userToRender instanceof Contact ? userToRender.listedName : userToRender?.name) ?? '';
  }

  /** Compared by value, so that unrelated changes in the stores don't redraw the screen. */
  @computed({ equals: compareStructural })
  get userDetailsToRender(): PersonDetails {
    // `detailsOf` builds a new object on each run, so a comparison by reference would report a
    // change every time.
    return detailsOf(this.userToRender, this.relatedContact);
  }

  private getRelatedContact(): Contact | undefined {
    const { contactsStore } = this.stores;
    // Untracked: else the screen would watch every contact of the phone.
    return untracked(() => {
      const { userToRender } = this;
      if (!userToRender || userToRender instanceof Contact) {
        return undefined;
      }
      const related = contactsStore.filterContactsByJid(contactsStore.contacts, userToRender.jid);
      // Several entries can share the jid; the first in sort order is taken, and undefined if none
      // matches.
      return Contact.sortContacts(related)[0];
    });
  }

  // Writing and calling

  get canBeChatted(): boolean {
    // Someone shown without a contact can be written to; a contact decides for itself, and one
    // with neither number nor address can't be.
    return !!this.userToRender && !this.isUserItself && (!this.contact || this.contact.canBeChatted);
  }

  get canBeCalled(): boolean {
    return !!this.userToRender && !this.isUserItself && (!this.contact || this.contact.canBeCalled);
  }

  /** False while the user is in a call with this person. */
  get isCallButtonEnabled(): boolean {
    return this.stores.callsStore.canUserStartCall({ jid: this.userToRender?.jid ?? undefined });
  }

  onCallClick = (): void => {
    this.callOptionsDialogVisible = true;
  };

  onCallOptionsDialogClose = (): void => {
    this.callOptionsDialogVisible = false;
  };

  onChatClick = async (): Promise<void> => {
    const person = this.contact ?? this.conversationPerson;
    if (this.creatingConvInProgress || !person) {
      return;
    }
    // Set before the first await, so that a second press returns above. A person already on the
    // service, opened without a contact, leaves it false and shows no progress.
    this.creatingConvInProgress = !!this.contact || !isUserOfService(person);
    try {
      const conversation = await createNewOneToOneConversationWithInvite({ person, errorHandled: true });
      // The user may have moved on during the request; then the conversation isn't opened over the
      // current screen and the progress ends here.
      if (this.navigation.isOnTop) {
        // Subscribed before navigating, so that the end of this transition can't be missed. The
        // flag stays set until then, which keeps the button busy while the next screen opens.
        EventBus.on(TRANSITION_END, this.onCreateConversationEnd);
        this.navigation.navigate('Conversation', { conversation });
      } else {
        this.creatingConvInProgress = false;
      }
    } catch (error) {
      this.creatingConvInProgress = false;
      handleApiError({ error, message: intl.formatMessage(commonMessages.errorCreateConversation) });
    }
  };

  private onCreateConversationEnd = (): void => {
    EventBus.off(TRANSITION_END, this.onCreateConversationEnd);
    this.creatingConvInProgress = false;
  };

  // Editing

  onEditMyselfClick = (): void => this.navigation.navigate('EditPersonDetails');

  /** Contacts are edited in the phone's own address book. */
  onEditContactClick = (): void => {
    // The screen offers this just for a contact with a `mobileId`, which the `!` relies on.
    const { mobileId, lookupKey } = this.contact!;
    if (mobileId) {
      phoneContacts
        .showCard(mobileId, lookupKey ?? undefined, intl.formatMessage(commonMessages.cancel))
        .catch((error) => handleApiError({ error }));
    }
  };

  onVerifyPhoneNumberClick = async (phoneId: string): Promise<void> => {
    const phone = this.stores.userStore.phones.find(({ id }) => id === phoneId);
    if (!phone) {
      return;
    }
    try {
      const id = await requestNumberPin(phone.number);
      this.navigation.navigateIfOnTop('VerifyPhoneNumber', { pinMode: PinMode.VERIFY_NUMBER, phone, id });
    } catch (error) {
      handleApiError({ error });
    }
  };

  // The group from which the person was opened

  private get group(): Conversation | undefined {
    return this.navigation.original('conversation') ?? undefined;
  }

  /** On their own details the user can leave the group, or close it when only one other member would be left. */
  get groupAction(): 'remove' | 'leave' | 'close' | undefined {
    const { group, isUserItself } = this;
    const { isAdmin, jid } = this.stores.userStore;
    const memberOf = (address: string | null | undefined) =>
      group?.usersInGroup.find((occupant) => occupant.jid === address);
    const user = memberOf(jid);
    // In another team's group an admin is a member like the others.
    const isInCharge =
      user?.affiliation === 'owner' || (isAdmin && (isUserItself || !group?.isUserGuestMember));
    // Both the user and the shown person must be members, and the user an owner or admin. An admin
    // who is a guest in the group can still leave it, but can't remove others unless they own it.
    if (!group || !user || !memberOf(this.userToRender?.jid) || !isInCharge) {
      return undefined;
    }
    if (!isUserItself) {
      return 'remove';
    }
    // The user is counted too: with 3 members two others remain and the answer is 'leave'; with 2
    // just one would, so it is 'close'.
    return group.usersInGroup.length <= 2 ? 'close' : 'leave';
  }

  get isCloseMode(): boolean {
    return this.groupAction === 'close';
  }

  onLeaveConversationPress = (): void => {
    this.confirmLeaveConversationDialogVisible = true;
  };

  closeConfirmLeaveConversationDialog = (): void => {
    this.confirmLeaveConversationDialogVisible = false;
  };

  /**
   * Both `!` hold while `groupAction` is set, which requires a group and a member as the shown
   * person. On the user's own details the jid is the user's, so the same call leaves the group.
   */
  onRemovePerson = (): Promise<void> => removeFromGroup(this.group!, this.userToRender!.jid, this.navigation);
}
