import type { Id, Notice } from 'core-client';
import { action, autorun } from 'mobx';
import { ChatHosts } from '../app/addresses/chatHosts';
import { handleApiError } from '../app/errors/apiErrors';
import { commonMessages } from '../app/language/commonMessages';
import { intl } from '../app/language/intl';
import { makeLocalId } from '../app/localId';
import { getChatClient } from '../app/session/coreClient';
import { observed, saved } from '../app/state/model';
import { PersistedStore } from '../app/stores/PersistedStore';
import { randomUUID } from '../platform/randomUUID';
import { NotificationService } from './NotificationService';

export interface TextNotification {
  id: string;
  title: string;
  /** It tells of a message there. */
  conversationId?: Id;
}

/** A notice that the service has posted to the user, as its dialog shows it. */
export interface XmppNotification {
  title: string;
  text: string;
  /** HTML; takes the place of the text. */
  longText?: string;
  /** On the dialog's button. */
  ctaText?: string;
}

export class NotificationsStore extends PersistedStore {
  /** What waits to be seen as a banner, the oldest first. */
  @observed accessor pendingNotifications: readonly TextNotification[] = [];
  /** Of the notices that the service posts to the user. */
  @observed accessor unreadNotificationsCount = 0;
  /** The notice whose dialog is open. */
  @observed accessor activeModalXmppNotification: XmppNotification | null = null;
  private newestNoticeId: Id | undefined;
  /** By which the service knows this installation. It outlives every session. */
  @saved accessor pushNotificationDeviceId = randomUUID();

  override init(): void {
    autorun(NotificationService.updateAppBadge);
  }

  @action
  resetState(): void {
    this.pendingNotifications = [];
    this.activeModalXmppNotification = null;
    this.unreadNotificationsCount = 0;
    this.newestNoticeId = undefined;
  }

  /** Tells the user shortly that something is done, or has failed. */
  addTextNotification(title: string): void {
    this.pendingNotifications = [...this.pendingNotifications, { id: makeLocalId(), title }];
  }

  removePendingNotification({ id }: TextNotification): void {
    this.pendingNotifications = this.pendingNotifications.filter((notification) => notification.id !== id);
  }

  /** The user has the conversation before them. */
  removeMessageNotification(conversationId: Id): void {
    this.pendingNotifications = this.pendingNotifications.filter(
      (notification) => notification.conversationId !== conversationId,
    );
  }

  hideXmppNotification(): void {
    this.activeModalXmppNotification = null;
  }

  /** The user has seen the notices, up to the newest that is loaded. */
  async markConversationAsRead(): Promise<void> {
    if (this.newestNoticeId) {
      this.unreadNotificationsCount = 0;
      const client = await getChatClient();
      await client.confirmMessageDisplayed(ChatHosts.PUBLISH_SERVICE_HOST, this.newestNoticeId);
    }
  }

  /** Never fails. */
  async loadXmppNotifications(): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    try {
      const client = await getChatClient();
      const { messages } = await client.getMessages<Notice>(ChatHosts.PUBLISH_SERVICE_HOST, false, 1);
      const conversation = messages[0] && (await client.getConversationById(messages[0].conv_id));
      userStore.throwIfOtherUser(session);
      this.unreadNotificationsCount = conversation?.unread_count ?? 0;
      this.newestNoticeId = messages[0]?.id;
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  /** Never fails. */
  async disablePushNotifications(): Promise<void> {
    try {
      const client = await getChatClient();
      await client.disablePushNotifications(this.pushNotificationDeviceId);
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  handleExpiredSession(): void {
    this.stores.navigationStore.reset();
    this.addTextNotification(intl.formatMessage(commonMessages.sessionExpired));
  }
}
