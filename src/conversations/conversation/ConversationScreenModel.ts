/*
 * Drives the screen of one conversation, which it reads from the navigation on each use, so that
 * replacing the `conversation` parameter moves the model to another one. When shown, it first
 * switches to the chat of the same merge view, then lets the base class do its part, and then
 * watches the store for a conversation that has begun in the meantime. The view given by the base
 * class is narrowed here by whether the conversation is empty and whether the team is known.
 * Sending belongs to the composer.
 */
import { computed, reaction } from 'mobx';
import { Keyboard } from 'react-native';
import { handleApiError } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { LoginStatus } from '../../app/session/LoginStatus';
import type { ConversationsStore } from '../../messaging/ConversationsStore';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { ConversationChannel } from '../../messaging/conversations/conversationChannel';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { conversationsMessages } from '../list/texts';
import { ConversationComposer } from './ConversationComposer';
import { ConversationScreenBase } from './ConversationScreenBase';
import type { ConversationView } from './OpenConversationModel';
import { conversationScreenMessages } from './texts';

/** The screen of a chat, a group or a conversation with a phone number. */
export class ConversationScreenModel extends ConversationScreenBase<Conversation, 'conversation'> {
  readonly composer: ConversationComposer;

  constructor(navigation: ScreenNavigation<'conversation'>) {
    super(navigation);
    // A function instead of the conversation itself, since `setParams` can replace the
    // conversation while the composer stays the same.
    this.composer = new ConversationComposer(() => this.conversation);
  }

  @computed
  override get conversation(): Conversation {
    return this.navigation.original('conversation');
  }

  protected override get store(): ConversationsStore {
    return this.stores.conversationsStore;
  }

  /** Computed, so that most of the screen isn't redrawn with each message. */
  @computed
  override get view(): ConversationView {
    const { peopleStore, userStore } = this.stores;
    const view = super.view;
    // Messages already at hand, or a wait for the initial element, let the base view stand, even
    // before the team is known.
    if (this.messages.length || this.waitForInitialElement) {
      return view;
    }
    // Takes precedence over the base view, so an empty conversation shows neither 'loading' nor
    // 'error'.
    if (this.conversation.isEmpty) {
      return 'empty';
    }
    // A guest doesn't wait for the people's first load. For others a base view of 'error' still
    // passes through, while any other becomes 'loading' until that load is done.
    const isTeamKnown = peopleStore.isInitiallyLoaded || userStore.userIsGuest;
    return isTeamKnown || view === 'error' ? view : 'loading';
  }

  protected override onShown(): void {
    // Comes before the base class's step, so that the switch to the chat is requested before
    // anything else is started.
    this.openChatOfMergeView();
    super.onShown();
    this.followBeginning();
    for (const { jid } of this.conversation.people) {
      // A guest enters a name only after the invitation.
      this.stores.conversationPeopleStore.lookAgain(jid);
    }
    this.untilGone(() => this.composer.stopTyping());
    // An SMS can only be answered by SMS.
    if (this.conversation.isSmsOnly || !this.stores.appViewSettingsStore.conversationsSmsHidden) {
      this.composer.getSenderAndRecipientNumbers();
    }
  }

  // Opening

  /** SMS with somebody with whom there is a chat are shown in that chat. */
  private openChatOfMergeView(): void {
    // Without a merge view, or when this is the chat already, the lookup is skipped and `chat` is
    // falsy, so the parameters stay as they are.
    const { channel, mergeViewId } = this.conversation;
    const chat =
      mergeViewId &&
      channel !== ConversationChannel.CHAT &&
      this.stores.conversationsStore.getChatConversationFromMergeViewId(mergeViewId);
    if (chat && chat !== this.conversation) {
      this.navigation.setParams({ conversation: chat });
    }
  }

  private followBeginning(): void {
    this.untilGone(
      reaction(
        () => {
          // The same object gives undefined, so the effect does nothing. This also ends the cycle:
          // once `continueIn` has put the found conversation into the parameters, both sides are
          // equal again. Firing immediately covers a conversation that was in the store before the
          // screen was shown.
          const begun = this.store.getPresent(this.conversation);
          return begun === this.conversation ? undefined : begun;
        },
        (begun) => begun && this.continueIn(begun),
        { fireImmediately: true },
      ),
    );
  }

  /** Race: the other person has written first, which has created the conversation. */
  private continueIn(begun: Conversation): void {
    // The parameter is replaced first, since the page is to be loaded for the conversation that
    // has begun.
    this.navigation.setParams({ conversation: begun });
    this.loadFirstPage();
  }

  protected override tellWhyItCloses(): void {
    const { notificationsStore, userStore } = this.stores;
    const { isGroup, isNew, isUserParticipant, name } = this.conversation;
    // Nothing is told about a conversation that was still new, nor when the screen closes because
    // the user is no longer logged in.
    if (!isNew && userStore.loginStatus === LoginStatus.LOGGED_IN) {
      notificationsStore.addTextNotification(
        isGroup && !isUserParticipant
          ? intl.formatMessage(conversationScreenMessages.removedFromGroup, { name })
          : intl.formatMessage(conversationsMessages.conversationArchived),
      );
    }
  }

  // What leads elsewhere

  onConversationDetailsPress = (): void => {
    const { conversationPeopleStore, contactsStore } = this.stores;
    const { conversation } = this;
    Keyboard.dismiss();
    if (conversation.isGroup) {
      this.navigation.navigate('GroupDetails', { conversation });
      return;
    }
    // A contact with this person's jid is preferred, and the person of the conversation is passed
    // on only when there is none.
    const conversationPerson = conversationPeopleStore.getConversationPersonByJid(conversation.jid?.bare);
    const contact = contactsStore.getContactByJid(conversationPerson.jid);
    this.navigation.navigate('PersonDetails', contact ? { contact } : { conversationPerson });
  };

  onSettingsClick = (): void => {
    this.navigation.navigate('SMSSettings', { smsSettings: this.composer.smsSettings });
  };

  // The group's name

  get isGroupNameAskedFor(): boolean {
    // The closing is remembered in the store by the conversation's id, not in this model, so a new
    // model for the same conversation doesn't ask again.
    const { id, isGroup, isNameEmpty } = this.conversation;
    return isGroup && isNameEmpty && !this.stores.conversationsStore.isGroupInputClosed(id);
  }

  handleGroupInputSetName = async (name: string): Promise<void> => {
    // A blank name neither renames the group nor closes the input.
    if (name.trim()) {
      try {
        // The input is closed only after the renaming has succeeded; after an error it stays, so
        // the name can be tried again. ' Team ' is sent as 'Team'.
        await this.conversation.renameGroup(name.trim());
        this.closeGroupNameInput();
      } catch (error) {
        handleApiError({ error });
      }
    }
  };

  closeGroupNameInput = (): void => {
    this.stores.conversationsStore.markGroupNameInputAsClosed(this.conversation.id);
  };
}
