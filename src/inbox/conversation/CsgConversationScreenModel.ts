/*
 * Runs one customer conversation while it is on screen and carries out the actions behind its
 * buttons. When the screen is shown, onShown starts several reactions and a timer, and their stop
 * functions go to untilGone. The conversation is derived from the navigation params, which the
 * composer can replace, so methods ask for it when they need it. State changes made by a teammate,
 * by the service or by an action here come back through the same observable conversation, and the
 * reactions answer them by marking notes as read, updating the presence or leaving the screen.
 */
import { compareShallow, computed, reaction } from 'mobx';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { ConversationScreenBase } from '../../conversations/conversation/ConversationScreenBase';
import { messageBoxMessages } from '../../conversations/messages/texts';
import type { CsgConversation, SeenCase } from '../../messaging/conversations/CsgConversation';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import type { CsgConversationsStore } from '../CsgConversationsStore';
import { CsgConversationComposer } from './CsgConversationComposer';
import { csgConversationMessages } from './texts';

/**
 * 30 seconds. The first poll comes one full interval after the screen is shown, as setInterval
 * does not fire at once.
 */
const POLLING_MS = 30_000;

/** A customer's conversation on an agent's screen: closing, assigning, accepting and more. */
export class CsgConversationScreenModel extends ConversationScreenBase<CsgConversation, 'csgConversation'> {
  readonly composer: CsgConversationComposer;

  constructor(navigation: ScreenNavigation<'csgConversation'>) {
    super(navigation);
    // The composer gets a function instead of the conversation, because the param may be replaced
    // later. Its second callback does just that: it writes a new conversation into the params, and
    // the computed getter below then returns that one to everybody.
    this.composer = new CsgConversationComposer(
      () => this.conversation,
      (csgConversation) => this.navigation.setParams({ csgConversation }),
    );
  }

  @computed
  override get conversation(): CsgConversation {
    return this.navigation.original('csgConversation');
  }

  protected override get store(): CsgConversationsStore {
    return this.stores.csgConversationsStore;
  }

  protected override onShown(): void {
    super.onShown();
    this.store.follow(this.conversation);
    this.reloadUnsentNotes();
    this.readNotes();
    this.dropPostedNote();
    this.poll();
    this.showPreviewToTeam();
    this.leaveAfterOffer();
    this.untilGone(() => this.composer.stopTyping());
  }

  /** Loads unsent notes here, since a note without replies has no screen of its own. */
  private reloadUnsentNotes(): void {
    const { conversationsStore } = this.stores;
    // Only notes with something pending are reloaded. A failed reload is ignored and does not stop
    // the others, since each call has its own catch.
    for (const note of this.conversation.subConversations) {
      if (note.pendingMessages.length) {
        conversationsStore.reloadCoreMessagesDataToResend(note).catch(() => {});
      }
    }
  }

  /** A note without replies is shown completely among the messages, so it is marked as read here. */
  private readNotes(): void {
    const { conversationsStore } = this.stores;
    this.untilGone(
      reaction(
        () => (this.isSeen ? this.conversation.unreadNotesWithoutReplies : []),
        (notes) => {
          for (const { id } of notes) {
            conversationsStore.markAsRead(id).catch(() => {});
          }
        },
        { fireImmediately: true, equals: compareShallow },
      ),
    );
  }

  /**
   * Race: a note is put back into the field when its answer is missing, though it may have arrived. Then it is removed
   * there.
   */
  private dropPostedNote(): void {
    const { messageInput } = this.composer;
    // Looks for a note whose first message is the one that was put back. It can already be there
    // when the screen opens, hence fireImmediately, or arrive later, for example with a poll.
    const isPosted = () =>
      this.conversation.subConversations.some(({ firstMessage }) =>
        messageInput.isReturned(firstMessage?.messageId),
      );
    this.untilGone(reaction(isPosted, (is) => is && messageInput.clearText(), { fireImmediately: true }));
  }

  // Polling, for what the service sends no events about

  private poll(): void {
    const timer = setInterval(this.loadNews, POLLING_MS);
    this.untilGone(() => clearInterval(timer));
  }

  /**
   * An arrow function, so that it keeps its `this` when setInterval calls it. Conversations that
   * receive messages in real time skip the whole poll, suggested answers included.
   */
  loadNews = (): void => {
    const { conversation } = this;
    if (!conversation.receivesRealTimeMessages) {
      this.loadNewMessages();
      conversation.loadSuggestedAnswers().catch(() => {});
    }
  };

  /** Never fails: it is retried with the next poll. */
  private async loadNewMessages(): Promise<void> {
    // Taken once, so that the messages before and after the wait belong to the same conversation
    // even if the param changes meanwhile.
    const { conversation } = this;
    // Must be built before the request, which adds to the same messages. With a and b held and a,
    // b and c present afterwards, only c is passed on as news.
    const held = new Set(conversation.messages.map(({ messageId }) => messageId));
    try {
      await this.store.refresher.getNewerMessages(conversation);
      this.news.add(conversation.messages.filter(({ messageId }) => !held.has(messageId)));
    } catch {}
  }

  // Who looks at it

  /** Shows teammates that the user looks at an unassigned conversation. */
  private showPreviewToTeam(): void {
    // Replaces the whole map, so a user previews at most one conversation at a time. With false
    // the map becomes empty, which withdraws the preview.
    const preview = (id: string | false) => {
      const { person } = this.stores.userStore;
      person.globalPresence.previewCsgs.replace(id ? [[id, true]] : []);
      person.updateGlobalPresence().catch(() => {});
    };
    // Gives the id only while all conditions hold, otherwise a falsy value. Because the connection
    // is one of them, losing it and getting it back changes the value twice and runs the effect
    // both times.
    const getPreviewed = () =>
      // The service forgets it when the connection ends, so it is sent again with the next one.
      ConnectionStore.connectedOverXMPP &&
      this.store.activeConversationId === this.conversation.id &&
      this.conversation.isUnassigned &&
      this.conversation.id;
    // Remembers whether a preview was announced, so that a withdrawal is sent only if there is
    // something to withdraw.
    let isPreviewed = false;
    this.untilGone(
      reaction(
        getPreviewed,
        (id) => {
          // When the conversation gets assigned, id turns false while isPreviewed is still true,
          // so the withdrawal is sent. When the connection drops, nothing is sent and the flag is
          // reset; on reconnecting, the id comes back and is announced again.
          if (id || (isPreviewed && ConnectionStore.connectedOverXMPP)) {
            preview(id);
          }
          isPreviewed = !!id;
        },
        { fireImmediately: true },
      ),
    );
    // Stopping the reaction does not run its effect, so a preview still standing when the screen
    // goes has to be withdrawn separately.
    this.untilGone(() => isPreviewed && preview(false));
  }

  /** Closes the screen once the suggestion was accepted, withdrawn or has timed out. */
  private leaveAfterOffer(): void {
    const isOffered = () => this.conversation.isPreviewMode;
    // Without fireImmediately it reacts only to a change, so a conversation that was no suggestion
    // when opened stays open. The condition is passed as a function, which lets it be evaluated
    // again later than this moment.
    this.untilGone(reaction(isOffered, (isStill) => !isStill && this.leaveIf(() => !isOffered())));
  }

  protected override async tellWhyItCloses(): Promise<void> {
    const { conversationPeopleStore, notificationsStore, userStore } = this.stores;
    // Read before the wait below, so the text describes the state that led to closing and not a
    // later one.
    const { assignedPerson, isClosed, suggestedPerson } = this.conversation;
    const { actionAssigned, actionSuggested } = messageBoxMessages;
    if (isClosed) {
      notificationsStore.addTextNotification(intl.formatMessage(csgConversationMessages.closed));
      return;
    }
    // A suggestion takes precedence over an assignment, and the text further down is chosen by the
    // same order. With neither, there is nobody to name and no notification.
    const jid = (suggestedPerson ?? assignedPerson)?.jid;
    // What the user has done needs no word.
    if (jid && jid !== userStore.jid) {
      // Kept for comparison after the wait: if another user has signed in by then, the
      // notification is dropped, as it belongs to the former session.
      const session = userStore.uniqueLocalId;
      // The colleague may be new in the team, and not loaded yet.
      await conversationPeopleStore.lookAgain(jid);
      const { name } = conversationPeopleStore.getConversationPersonByJid(jid);
      if (session === userStore.uniqueLocalId) {
        const text = suggestedPerson ? actionSuggested : actionAssigned;
        notificationsStore.addTextNotification(intl.formatMessage(text, { name }));
      }
    }
  }

  // The user's actions

  get isCallButtonVisible(): boolean {
    return !this.stores.appViewSettingsStore.callsCsgHidden;
  }

  onParticipantInfo = (): void => {
    const { conversation } = this;
    if (conversation.participant) {
      this.navigation.navigate('ParticipantInfo', { csgConversation: conversation });
    }
  };

  /**
   * The settings menu passes the case it read on opening; without an argument the current one is
   * taken at the time of the call. Errors end in handleApiError, so callers need not wait for the
   * promise.
   */
  async onConversationAssignToMe(seen = this.conversation.seen): Promise<void> {
    try {
      await this.store.assignConversation(this.conversation, seen);
    } catch (error) {
      handleApiError({ error });
    }
  }

  onConversationAssignToTeam(seen: SeenCase): void {
    const { conversation } = this;
    // Stops the timeout of the suggestion before the user goes on to choose somebody.
    this.store.clearSuggestionTimeoutTimer(conversation.id);
    this.navigation.navigate('CSGAssignTo', { csgConversation: conversation, seen });
  }

  onConversationUnsuggest = (): void => {
    // Not awaited: the screen goes back at once, and an error is reported whenever it comes.
    this.store.unsuggestConversation(this.conversation).catch((error) => handleApiError({ error }));
    this.goBack();
  };

  onConversationClose(seen: SeenCase): void {
    this.store.archiveConversation({
      conversation: this.conversation,
      seen,
      needNotify: true,
      successText: intl.formatMessage(csgConversationMessages.closed),
      failedText: intl.formatMessage(csgConversationMessages.closeError),
    });
    // Checked right after the call, without waiting for its outcome, so it relies on
    // archiveConversation marking the conversation as closed before it returns.
    if (this.conversation.isClosed) {
      // Something unsent keeps it, and with it the screen.
      this.goBack();
    }
  }

  onConversationSettings = (): void => {
    const {
      conversationSettingsOptionAssignToMe,
      conversationSettingsOptionAssignToTeam,
      conversationSettingsOptionCloseConversation,
    } = csgConversationMessages;
    const cancel = { text: intl.formatMessage(commonMessages.cancel), cancel: true };
    // Read when the menu opens, not when an option is tapped, so the action carries the case the
    // user had in view while deciding.
    const { isCloseable, seen } = this.conversation;
    // The two menus exclude each other: a closeable conversation offers closing only, any other
    // offers the two ways of assigning it.
    showActionSheet(
      isCloseable
        ? [
            {
              text: intl.formatMessage(conversationSettingsOptionCloseConversation),
              callback: () => this.onConversationClose(seen),
            },
            cancel,
          ]
        : [
            {
              text: intl.formatMessage(conversationSettingsOptionAssignToMe),
              callback: () => this.onConversationAssignToMe(seen),
            },
            {
              text: intl.formatMessage(conversationSettingsOptionAssignToTeam),
              callback: () => this.onConversationAssignToTeam(seen),
            },
            cancel,
          ],
    );
  };

  onConversationDeclineSettings = (): void => {
    const { conversationDeclineSettingsOptionAssign, conversationDeclineSettingsOptionSendToUnassign } =
      csgConversationMessages;
    // As in the other menu, the case is fixed on opening. Only assigning needs it; sending back to
    // the unassigned ones works without.
    const { seen } = this.conversation;
    showActionSheet([
      {
        text: intl.formatMessage(conversationDeclineSettingsOptionSendToUnassign),
        callback: this.onConversationUnsuggest,
      },
      {
        text: intl.formatMessage(conversationDeclineSettingsOptionAssign),
        callback: () => this.onConversationAssignToTeam(seen),
      },
      { text: intl.formatMessage(commonMessages.cancel), cancel: true },
    ]);
  };
}
