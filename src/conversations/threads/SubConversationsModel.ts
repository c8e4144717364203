import { reaction } from 'mobx';
import { ConnectionStore } from '../../app/connection/ConnectionStore';
import { observed } from '../../app/state/model';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { NavigatingScreenModel } from '../../shell/navigation/NavigatingScreenModel';

/** The subtopics of a group that the user follows, or the internal notes of a customer-service conversation. */
export class SubConversationsModel extends NavigatingScreenModel {
  /** Loading which subtopics the user follows has failed. */
  @observed private accessor isUnanswered = false;

  get isOfCustomer(): boolean {
    return !!this.navigation.params.csgConversation;
  }

  get subConversations(): readonly Conversation[] {
    const { conversation, csgConversation } = this.navigation.params;
    return csgConversation?.renderedSubConversations ?? conversation?.visibleUnmutedSubTopics ?? [];
  }

  get isLoading(): boolean {
    return this.isSomeUnknown && !this.isUnanswered;
  }

  /** Only followed subtopics are listed, and for some it isn't known yet whether the user follows them. */
  private get isSomeUnknown(): boolean {
    const subtopics = this.isOfCustomer ? [] : this.navigation.params.conversation?.renderedSubConversations;
    return !!subtopics?.some(({ muteSettingsInitiated }) => !muteSettingsInitiated);
  }

  protected override onShown(): void {
    this.untilGone(
      reaction(
        // Somebody may start another one meanwhile.
        () => ConnectionStore.connectedOverXMPP && this.isSomeUnknown,
        (isDue) => isDue && this.loadMuteSettings(),
        { fireImmediately: true },
      ),
    );
  }

  private async loadMuteSettings(): Promise<void> {
    this.isUnanswered = false;
    await this.stores.conversationsStore.initializeSubTopicsMuteSettingsForGroupConversation(
      this.navigation.params.conversation!,
    );
    this.isUnanswered = this.isSomeUnknown;
  }
}
