import { handleApiError } from '../../app/errors/apiErrors';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import { sendFile } from '../../messaging/sending/sendFile';
import { MessageInputModel } from '../composer/MessageInputModel';

/** What the composers for colleagues and for customers share. */
export abstract class ComposerBase<Kind extends AnyConversation> extends StoreAwareModel {
  readonly messageInput: MessageInputModel;
  protected readonly getConversation: () => Kind;
  /** Race: choosing a file takes a while, and the user may have signed out meanwhile. */
  private readonly session = this.stores.userStore.uniqueLocalId;

  /** A function, since the screen may switch to another conversation. */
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

  /** Leaving with an unfinished text ends the typing indicator. */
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
