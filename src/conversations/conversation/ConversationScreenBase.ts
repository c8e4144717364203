import type { Id, Segment } from 'core-client';
import { action, reaction, when } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { ParamName } from '../../shell/navigation/RouteParams';
import { OpenConversationModel } from './OpenConversationModel';

/** What the screens of colleagues' and of customers' conversations have in common. */
export abstract class ConversationScreenBase<
  Kind extends AnyConversation,
  Needed extends ParamName = never,
> extends OpenConversationModel<Kind, Needed> {
  /** The days that the service has looked through; without any there is no timeline to show. */
  @observed accessor dailyTimelineData: readonly Segment[] = [];
  @observed accessor callOptionsVisible = false;

  protected override onShown(): void {
    this.beActive();
    this.reloadUnsentMessages();
    super.onShown();
    this.leaveWithConversation();
    if (!this.stores.appViewSettingsStore.conversationsZoomHidden) {
      this.getConversationSegments();
    }
  }

  /** The store keeps the newest messages of the conversation that is on screen. */
  private beActive(): void {
    const { store } = this;
    const activate = action((id: Id | null, jid: string | null) => {
      store.activeConversationId = id;
      store.activeConversationJid = jid;
    });
    this.untilGone(
      reaction(
        () => this.isOnTop && this.conversation.id,
        (id) => id && activate(id, this.conversation.jid?.bare ?? null),
        { fireImmediately: true },
      ),
    );
    this.untilGone(() => {
      // Another conversation may have been opened over it, or the same one may be open below it.
      const { id } = this.conversation;
      const { conversation, csgConversation } = this.stores.navigationStore.getActiveRoute().params ?? {};
      const isStillOpen = conversation?.id === id || csgConversation?.id === id;
      if (store.activeConversationId === id && !isStillOpen) {
        activate(null, null);
      }
    });
  }

  /** Messages that were not sent, also those in the conversations that are shown as one with this one. */
  private reloadUnsentMessages(): void {
    const { conversation } = this;
    for (const one of new Set([conversation, ...conversation.conversationsInMergeView])) {
      this.store.reloadCoreMessagesDataToResend(one as Kind).catch(() => {});
    }
  }

  /** Once the store has dropped the conversation there is nothing more to do here. */
  private leaveWithConversation(): void {
    const isGone = () => !this.store.getConversationById(this.conversation.id);
    this.untilGone(reaction(isGone, (isOver) => isOver && this.leaveIf(isGone)));
  }

  /** Going back closes what lies above as well, and that may be another conversation in which the user is writing. */
  protected leaveIf(isOver: () => boolean): void {
    const isInUse = () => this.store.activeConversationId === this.conversation.id;
    this.untilGone(when(() => isInUse() && isOver(), this.goBack));
  }

  // What leads elsewhere

  get isCallButtonEnabled(): boolean {
    return this.stores.callsStore.canUserStartCall(this);
  }

  onCallButtonPress = (): void => {
    this.callOptionsVisible = true;
  };

  onCallOptionsClose = (): void => {
    this.callOptionsVisible = false;
  };

  onTimeLineWrapperPress = (): void => {
    const { navigationStore } = this.stores;
    this.navigation.navigate('Timeline', navigationStore.mapConversationParams(this.conversation));
  };

  private getConversationSegments(): void {
    if (this.stores.userStore.userIsGuest || this.conversation.isNew) {
      return;
    }
    this.loadUntilDone(async () => {
      const { Conversations } = await getCoreClient();
      this.dailyTimelineData = await Conversations.getConversationSegments({
        conversationId: this.conversation.id,
        type: 'day',
      });
    });
  }
}
