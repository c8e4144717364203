import type { Id } from 'core-client';
import { action } from 'mobx';
import { AppStateService } from '../app/events/AppStateService';
import { commonMessages } from '../app/language/commonMessages';
import { intl } from '../app/language/intl';
import { makeLocalId } from '../app/localId';
import { observed } from '../app/state/model';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import type { Message } from '../messaging/messages/Message';
import { systemNotifications } from '../platform/notifications/systemNotifications';
import { linkPathOf } from './conversationLink';
import { NoticeFeed } from './feed/NoticeFeed';
import { InAppNotification } from './InAppNotification';
import { textOf, titleOf } from './messageNotification';
import { NOTIFICATIONS_CHANNEL, NotificationService } from './NotificationService';
import { notificationsMessages } from './texts';

const getMessageNotificationId = (conversationId: Id) => `message_${conversationId}`;
const getConversationNotificationId = (conversationId: Id) => `conv_${conversationId}`;

/** What the user is to hear of: as banners over the screen, in the phone's tray, and in the list of notices. */
export class NotificationsStore extends NoticeFeed {
  /** What waits to be seen as a banner, the oldest first. */
  @observed accessor pendingNotifications: readonly InAppNotification[] = [];

  private trayChange = Promise.resolve();

  override init(): void {
    super.init();
    NotificationService.init();
  }

  @action
  override resetState(): void {
    super.resetState();
    this.pendingNotifications = [];
    this.changeTray(() => systemNotifications.cancelAll());
  }

  updateAppBadge(): void {
    NotificationService.updateAppBadge();
  }

  private get isOutOfAppNotification(): boolean {
    return AppStateService.isBackground;
  }

  // Adding

  /** `forceInApp`: a banner that waits for the user to come back, and never a notification in the tray. */
  @action
  addNotification(notification: InAppNotification, forceInApp = false): void {
    this.removeNotificationWithId(notification.id);
    if (this.isOutOfAppNotification && !forceInApp) {
      this.showLocalXmppNotification(notification);
    } else {
      this.pendingNotifications = [...this.pendingNotifications, notification];
    }
  }

  /** Tells the user shortly that something is done, or has failed. */
  addTextNotification(title: string): void {
    this.addNotification(new InAppNotification({ id: makeLocalId(), title }));
  }

  /** A newer message of the same conversation takes its place. */
  addMessageNotification(message: Message, conversation: AnyConversation): void {
    this.addNotification(
      new InAppNotification({
        id: getMessageNotificationId(conversation.id),
        title: titleOf(message, conversation, this.isOutOfAppNotification),
        text: textOf(message),
        conversation,
        archiveId: message.archiveIdIsLocal ? undefined : message.archiveId,
      }),
    );
  }

  /** Somebody is asked to take the conversation, for as long as the service waits for an answer. */
  addConversationNotification(conversation: AnyConversation): void {
    const id = getConversationNotificationId(conversation.id);
    this.addNotification(new InAppNotification({ id, conversation, supportsTtl: true }), true);
  }

  addCallTransferredNotification(destination: string): void {
    this.addNotification(
      new InAppNotification({
        id: makeLocalId(),
        title: intl.formatMessage(notificationsMessages.callTransferredTitle),
        text: intl.formatMessage(notificationsMessages.callTransferredBody, { destination }),
        iconName: 'local-icon-call-transfer',
      }),
    );
  }

  handleExpiredSession(): void {
    this.stores.navigationStore.reset();
    this.addTextNotification(intl.formatMessage(commonMessages.sessionExpired));
  }

  // Removing

  removePendingNotification(removed: InAppNotification): void {
    this.pendingNotifications = this.pendingNotifications.filter((notification) => notification !== removed);
  }

  private removeNotificationWithId(id: string | null): void {
    this.hideLocalXmppNotification(id);
    const pending = this.pendingNotifications.find((notification) => notification.id === id);
    if (pending) {
      this.removePendingNotification(pending);
    }
  }

  /** The user has the conversation before them. */
  removeMessageNotification(conversationId: Id): void {
    this.removeNotificationWithId(getMessageNotificationId(conversationId));
  }

  /** The service asks the user no longer: the banner fades out. */
  removeConversationNotification(conversationId: Id): void {
    const id = getConversationNotificationId(conversationId);
    this.hideLocalXmppNotification(id);
    const shown = this.pendingNotifications.find((notification) => notification.id === id);
    if (shown) {
      shown.ttlExpired = true;
    }
  }

  // The phone's tray

  private showLocalXmppNotification({ id, title, text, conversation, archiveId }: InAppNotification): void {
    const link = conversation && linkPathOf(conversation);
    const payload = link && {
      'android-link': link,
      'ios-link': link,
      ...(archiveId && { 'message-archive-id': archiveId }),
    };
    const shown = { id: id ?? '', title: title ?? '', text: text ?? '', payload: payload || {} };
    this.changeTray(() => systemNotifications.show(shown, NOTIFICATIONS_CHANNEL));
  }

  private hideLocalXmppNotification(id: string | null): void {
    this.changeTray(() => systemNotifications.cancel(id ?? ''));
  }

  /** Changes the phone's tray, one change after the other: else a notification could appear after its removal. */
  private changeTray(change: () => Promise<void>): void {
    this.trayChange = this.trayChange.then(change).catch(console.error);
  }
}
