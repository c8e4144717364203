import { handleApiError } from '../../app/errors/apiErrors';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import { sendFile } from '../../messaging/sending/sendFile';
import { MessageInputModel } from '../composer/MessageInputModel';

/** What writing to colleagues and writing to customers have in common. */
export abstract class ComposerBase<Kind extends AnyConversation> extends StoreAwareModel {
  readonly messageInput: MessageInputModel;
  protected readonly getConversation: () => Kind;
  /** Choosing a file takes its time, and whoever has begun it may have left. */
  private readonly session = this.stores.userStore.uniqueLocalId;

  /** The conversation on screen may become another one while the screen is there. */
  constructor(getConversation: () => Kind) {
    super();
    this.getConversation = getConversation;
    this.messageInput = new MessageInputModel(getConversation().jid?.bare ?? '');
  }

  messageTextChange = (text: string): void => {
    const conversation = this.getConversation();
    if (!conversation.isNew) {
      this.indicateTyping(conversation, text !== '');
    }
  };

  /** Who leaves with half a text doesn't write any more. */
  stopTyping(): void {
    this.indicateTyping(this.getConversation(), false);
  }

  protected indicateTyping(conversation: Kind, isTyping: boolean): void {
    conversation.indicateParticipantTyping(isTyping).catch(() => {});
  }

  onFileSelected = async (uri: string, name: string, type: string): Promise<void> => {
    try {
      this.stores.userStore.throwIfOtherUser(this.session);
      await sendFile(this.getConversation(), { uri, name, type });
    } catch (error) {
      handleApiError({ error });
    }
  };
}
