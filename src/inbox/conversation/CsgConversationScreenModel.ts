import { compareShallow, computed, reaction } from 'mobx';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { ConversationScreenBase } from '../../conversations/conversation/ConversationScreenBase';
import { messageBoxMessages } from '../../conversations/messages/texts';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import type { CsgConversationsStore } from '../CsgConversationsStore';
import { CsgConversationComposer } from './CsgConversationComposer';
import { csgConversationMessages } from './texts';

const POLLING_MS = 30_000;

/** A customer's conversation as an agent has it open: what is done with it rather than in it. */
export class CsgConversationScreenModel extends ConversationScreenBase<CsgConversation, 'csgConversation'> {
  readonly composer: CsgConversationComposer;

  constructor(navigation: ScreenNavigation<'csgConversation'>) {
    super(navigation);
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
    this.reloadUnsentNotes();
    this.readNotes();
    this.dropPostedNote();
    this.poll();
    this.showPreviewToTeam();
    this.leaveAfterOffer();
    this.tellWhyItIsGone();
    this.untilGone(() => this.composer.stopTyping());
  }

  /** Notes have no screen of their own that would do it. */
  private reloadUnsentNotes(): void {
    const { conversationsStore } = this.stores;
    for (const note of this.conversation.subConversations) {
      if (note.pendingMessages.length) {
        conversationsStore.reloadCoreMessagesDataToResend(note).catch(() => {});
      }
    }
  }

  /** A note that nobody has answered stands whole among the messages, and leads to no screen of its own. */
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

  /** One comes back into the field without an answer, which may only have got lost. */
  private dropPostedNote(): void {
    const { messageInput } = this.composer;
    const isPosted = () =>
      this.conversation.subConversations.some(({ firstMessage }) =>
        messageInput.isReturned(firstMessage?.messageId),
      );
    this.untilGone(reaction(isPosted, (is) => is && messageInput.clearText(), { fireImmediately: true }));
  }

  // What the service doesn't tell by itself

  private poll(): void {
    const timer = setInterval(this.loadNews, POLLING_MS);
    this.untilGone(() => clearInterval(timer));
  }

  loadNews = (): void => {
    const { conversation } = this;
    if (!conversation.receivesRealTimeMessages) {
      this.loadNewMessages();
      conversation.loadSuggestedAnswers().catch(() => {});
    }
  };

  /** Never fails: the next time asks again. */
  private async loadNewMessages(): Promise<void> {
    const { conversation } = this;
    const held = new Set(conversation.messages.map(({ messageId }) => messageId));
    try {
      await this.store.refresher.getNewerMessages(conversation);
      this.news.add(conversation.messages.filter(({ messageId }) => !held.has(messageId)));
    } catch {}
  }

  // Who sees it

  /** Teammates see who is looking at a conversation that nobody has taken yet. */
  private showPreviewToTeam(): void {
    const preview = (id: string | false) => {
      const { person } = this.stores.userStore;
      person.globalPresence.previewCsgs.replace(id ? [[id, true]] : []);
      person.updateGlobalPresence().catch(() => {});
    };
    const getPreviewed = () =>
      // The service forgets it with the connection.
      ConnectionStore.connectedOverXMPP &&
      this.store.activeConversationId === this.conversation.id &&
      this.conversation.isUnassigned &&
      this.conversation.id;
    let isPreviewed = false;
    this.untilGone(
      reaction(
        getPreviewed,
        (id) => {
          if (id || (isPreviewed && ConnectionStore.connectedOverXMPP)) {
            preview(id);
          }
          isPreviewed = !!id;
        },
        { fireImmediately: true },
      ),
    );
    this.untilGone(() => isPreviewed && preview(false));
  }

  /** The offer was accepted or withdrawn, or its time has run out. */
  private leaveAfterOffer(): void {
    const isOffered = () => this.conversation.isPreviewMode;
    this.untilGone(reaction(isOffered, (isStill) => !isStill && this.leaveIf(() => !isOffered())));
  }

  /** Else the screen would just vanish before somebody who is writing, or wanted to take the conversation, too. */
  private tellWhyItIsGone(): void {
    this.untilGone(
      reaction(
        () => [
          this.conversation.isClosed,
          this.conversation.suggestedPerson,
          this.conversation.assignedPerson,
        ],
        () => this.store.getConversationById(this.conversation.id) || this.tellWhatHasHappened(),
        { equals: compareShallow },
      ),
    );
  }

  private async tellWhatHasHappened(): Promise<void> {
    const { conversationPeopleStore, notificationsStore, userStore } = this.stores;
    const { assignedPerson, isClosed, suggestedPerson } = this.conversation;
    const { actionAssigned, actionSuggested } = messageBoxMessages;
    if (isClosed) {
      notificationsStore.addTextNotification(intl.formatMessage(csgConversationMessages.closed));
      return;
    }
    const jid = (suggestedPerson ?? assignedPerson)?.jid;
    if (jid) {
      const session = userStore.uniqueLocalId;
      // A colleague may be new in the team.
      await conversationPeopleStore.lookAgain(jid);
      const { name } = conversationPeopleStore.getConversationPersonByJid(jid);
      if (session === userStore.uniqueLocalId) {
        const text = suggestedPerson ? actionSuggested : actionAssigned;
        notificationsStore.addTextNotification(intl.formatMessage(text, { name }));
      }
    }
  }

  // What the user does with it

  get isCallButtonVisible(): boolean {
    return !this.stores.appViewSettingsStore.callsCsgHidden;
  }

  onParticipantInfo = (): void => {
    const { conversation } = this;
    if (conversation.participant) {
      this.navigation.navigate('ParticipantInfo', { csgConversation: conversation });
    }
  };

  onConversationAssignToMe = (): void => {
    this.store.assignConversation(this.conversation).catch((error) => handleApiError({ error }));
  };

  onConversationAssignToTeam = (): void => {
    const { conversation } = this;
    this.store.clearSuggestionTimeoutTimer(conversation.id);
    this.navigation.navigate('CSGAssignTo', { csgConversation: conversation });
  };

  onConversationUnsuggest = (): void => {
    this.store.unsuggestConversation(this.conversation).catch((error) => handleApiError({ error }));
    this.goBack();
  };

  /** It leaves the inbox at once, and comes back when the service can't close it. */
  onConversationClose = (): void => {
    const { conversation } = this;
    this.store.archiveConversationLocally(conversation);
    this.store.archiveConversation({
      conversation,
      needNotify: true,
      successText: intl.formatMessage(csgConversationMessages.closed),
      failedText: intl.formatMessage(csgConversationMessages.closeError),
    });
  };

  onConversationSettings = (): void => {
    const {
      conversationSettingsOptionAssignToMe,
      conversationSettingsOptionAssignToTeam,
      conversationSettingsOptionCloseConversation,
    } = csgConversationMessages;
    const cancel = { text: intl.formatMessage(commonMessages.cancel), cancel: true };
    showActionSheet(
      this.conversation.isCloseable
        ? [
            {
              text: intl.formatMessage(conversationSettingsOptionCloseConversation),
              callback: this.onConversationClose,
            },
            cancel,
          ]
        : [
            {
              text: intl.formatMessage(conversationSettingsOptionAssignToMe),
              callback: this.onConversationAssignToMe,
            },
            {
              text: intl.formatMessage(conversationSettingsOptionAssignToTeam),
              callback: this.onConversationAssignToTeam,
            },
            cancel,
          ],
    );
  };

  onConversationDeclineSettings = (): void => {
    const { conversationDeclineSettingsOptionAssign, conversationDeclineSettingsOptionSendToUnassign } =
      csgConversationMessages;
    showActionSheet([
      {
        text: intl.formatMessage(conversationDeclineSettingsOptionSendToUnassign),
        callback: this.onConversationUnsuggest,
      },
      {
        text: intl.formatMessage(conversationDeclineSettingsOptionAssign),
        callback: this.onConversationAssignToTeam,
      },
      { text: intl.formatMessage(commonMessages.cancel), cancel: true },
    ]);
  };
}
