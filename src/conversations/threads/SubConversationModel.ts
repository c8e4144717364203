/*
 * Runs the screen of a subtopic or note, including one that only begins with its first message.
 * Showing it makes the conversation the store's active one, loads membership and starts watching
 * the parent group for a subtopic on the same parent message. When one is found, the route's
 * parameter is replaced. Since the methods read the conversation anew through the computed getter,
 * the reactions on its id then run for the new object. Typing, sending and following act on
 * whichever conversation is current at that moment.
 */
import { computed, reaction } from 'mobx';
import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import type { ConversationsStore } from '../../messaging/ConversationsStore';
import type { Conversation } from '../../messaging/conversations/Conversation';
import {
  type GroupedMessage,
  getMessagesFromGroup,
  groupMessages,
} from '../../messaging/messages/messageGroups';
import { sendText } from '../../messaging/sending/sendText';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { OpenConversationModel } from '../conversation/OpenConversationModel';
import { SubConversationInputModel } from './SubConversationInputModel';
import { subConversationMessages } from './texts';

/** The screen of one subtopic or internal note. */
export class SubConversationModel extends OpenConversationModel<Conversation, 'subConversation'> {
  readonly input: SubConversationInputModel;

  constructor(navigation: ScreenNavigation<'subConversation'>) {
    super(navigation);
    // The input model receives the conversation as it is now, while the callback looks up the
    // current one at every change of the text.
    this.input = new SubConversationInputModel(this.conversation, (text) => this.onTextChange(text));
  }

  @computed
  override get conversation(): Conversation {
    return this.navigation.original('subConversation');
  }

  protected override get store(): ConversationsStore {
    return this.stores.conversationsStore;
  }

  get rows(): GroupedMessage[] {
    // Grouping and then flattening again leaves a plain list whose rows carry a date and a person
    // beside the message, which the screen passes on to its items.
    const { conversation, messages } = this;
    return getMessagesFromGroup(groupMessages({ conversation, messages }));
  }

  protected override onShown(): void {
    this.beActive();
    this.untilGone(
      // The id changes when a new subtopic gets its first answer.
      reaction(
        () => this.conversation.id,
        () => this.loadMembership(),
        { fireImmediately: true },
      ),
    );
    // Not awaited and its failure is dropped, so the remaining steps run either way.
    // followBeginning comes after the inherited onShown: its reaction fires at once and may
    // already switch the conversation and load the first page again.
    this.stores.conversationsStore.reloadCoreMessagesDataToResend(this.conversation).catch(() => {});
    super.onShown();
    this.followBeginning();
  }

  /** Makes the subtopic the active one, for which the store keeps the newest messages. */
  private beActive(): void {
    const { conversationsStore } = this.stores;
    this.untilGone(
      reaction(
        () => this.isOnTop && this.conversation.id,
        (id) => {
          // While another screen covers this one the value is false and the active id is left
          // alone. Back on top, the value changes from false to the id, which sets it again.
          if (id) {
            conversationsStore.activeSubConversationId = id;
          }
        },
        { fireImmediately: true },
      ),
    );
    // Runs when the screen goes. If A is closed while B is active, the id stays B's; if A is still
    // the active one, it becomes null.
    this.untilGone(() => {
      // Another subtopic may have been opened over this one.
      if (conversationsStore.activeSubConversationId === this.conversation.id) {
        conversationsStore.activeSubConversationId = null;
      }
    });
  }

  /**
   * Race: the first answer creates the subtopic at the service, and may be somebody else's. The screen then goes on
   * with that one.
   */
  private followBeginning(): void {
    // Gives a result only while the conversation is new and its group is in the store. After the
    // switch to an existing subtopic it yields undefined, so continueIn isn't called a second
    // time.
    const findBegun = () => {
      const { isNew, parentConversationId, parentConversationMsgId } = this.conversation;
      const group = this.store.getConversationById(parentConversationId);
      return isNew && group
        ? group.renderedSubConversations.find(
            (one) => one.parentConversationMsgId === parentConversationMsgId,
          )
        : undefined;
    };
    // Firing immediately covers a subtopic that had already begun before the screen was opened.
    this.untilGone(
      reaction(findBegun, (begun) => begun && this.continueIn(begun), { fireImmediately: true }),
    );
  }

  private continueIn(subConversation: Conversation): void {
    // The parameter has to change before the page is loaded, because the conversation is read from
    // it.
    this.navigation.setParams({ subConversation });
    this.loadFirstPage();
  }

  /** Loads whether the user is a member and follows the subtopic. */
  private loadMembership(): void {
    const { conversationsStore } = this.stores;
    // A new conversation has no settings or members to ask for. The reaction on the id calls this
    // again when the id changes, and from then on a jid is expected.
    const { isNew, jid } = this.conversation;
    if (!isNew) {
      conversationsStore.getConversationNotificationSettings(this.conversation);
      conversationsStore.refreshGroupConversationPeople(jid!.bare).catch(() => {});
    }
  }

  // Writing

  private onTextChange(text: string): void {
    // Text such as "a" reports typing and emptied text reports that it has stopped. Failures are
    // ignored, as nothing depends on the notice.
    if (!this.conversation.isNew) {
      this.conversation.indicateParticipantTyping(text !== '').catch(() => {});
    }
  }

  onCancel = (): void => this.input.clearText();

  onSubmit = async (): Promise<void> => {
    if (this.view === 'error') {
      return;
    }
    // Kept before the wait, so the text goes to the conversation that was open on submit even if
    // continueIn replaces it meanwhile.
    const { conversation } = this;
    try {
      await this.input.send((text) => sendText(conversation, text));
    } catch (error) {
      handleApiError({ error });
    }
  };

  // Following

  showOptions = (): void => {
    // A muted subtopic offers to follow and an unmuted one to unfollow, both through toggleMute.
    // For an internal note the mute state doesn't matter: the option is always to leave, which
    // removes the user from it.
    const { isInternalNote, isMuted } = this.conversation;
    const { joinConversationOptionText, leaveConversationOptionText } = subConversationMessages;
    showActionSheet([
      isMuted && !isInternalNote
        ? { text: intl.formatMessage(joinConversationOptionText), callback: this.toggleMute }
        : {
            text: intl.formatMessage(leaveConversationOptionText),
            callback: isInternalNote ? this.leave : this.toggleMute,
          },
      { text: intl.formatMessage(commonMessages.cancel), cancel: true },
    ]);
  };

  /** Not an optimistic update: without an answer nothing changes. */
  private toggleMute = (): Promise<void> =>
    this.stores.conversationsStore
      .toggleMuteConversation(this.conversation)
      .catch((error) => void handleApiError({ error }));

  private leave = async (): Promise<void> => {
    try {
      await this.conversation.removePerson({ jid: this.stores.userStore.jid });
      // Reached only after the removal has succeeded; after a failure the screen stays open.
      this.navigation.goBackWhenDone();
    } catch (error) {
      handleApiError({ error });
    }
  };
}
