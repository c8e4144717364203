import type { Id, Segment } from 'core-client';
import { action, reaction, when } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { ParamName } from '../../shell/navigation/RouteParams';
import type { RouteName } from '../../start/routes';
import { OpenConversationModel } from './OpenConversationModel';

/** They have nothing to show or to change once the user is out of the group. */
const GROUP_DETAILS: readonly RouteName[] = ['GroupDetails', 'GroupMembers', 'PersonDetails'];

/** What the screens of colleagues' and of customers' conversations share. */
export abstract class ConversationScreenBase<
  Kind extends AnyConversation,
  Needed extends ParamName = never,
> extends OpenConversationModel<Kind, Needed> {
  /** The days that the service has summarised; without any, the timeline's button is hidden. */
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

  /** Makes the conversation the active one, for which the store keeps the newest messages. */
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

  /** Loads unsent messages, also those of the other conversations in the merge view. */
  private reloadUnsentMessages(): void {
    const { conversation } = this;
    for (const one of new Set([conversation, ...conversation.conversationsInMergeView])) {
      this.store.reloadCoreMessagesDataToResend(one as Kind).catch(() => {});
    }
  }

  /** Closes the screen once the store has dropped the conversation. */
  private leaveWithConversation(): void {
    const isGone = () => !this.store.getConversationById(this.conversation.id);
    this.untilGone(
      reaction(isGone, (isOver) => {
        if (isOver) {
          this.leaveIf(isGone, () => this.tellWhyItCloses());
        }
      }),
    );
  }

  /** Without a reason, the screen would just disappear while the user is reading or writing. */
  protected abstract tellWhyItCloses(): void;

  /**
   * Waits until nothing but the group's own details lies over the screen: going back also closes those above, where the
   * user may be writing, or a call ring.
   */
  protected leaveIf(isOver: () => boolean, beforehand?: () => void): void {
    this.untilGone(
      when(
        () => this.isUnderDetails && isOver(),
        () => {
          if (this.isOnTop) {
            beforehand?.();
          }
          this.navigation.goBack();
        },
      ),
    );
  }

  private get isUnderDetails(): boolean {
    const { routes } = this.stores.navigationStore.navigationState;
    const above = routes.slice(routes.findIndex(({ key }) => key === this.navigation.key) + 1);
    return above.every(
      ({ params, routeName }) =>
        GROUP_DETAILS.includes(routeName) && params?.conversation?.id === this.conversation.id,
    );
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
