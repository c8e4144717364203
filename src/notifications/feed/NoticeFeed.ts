import type { ArchiveId, CarbonCopy, Id, LiveNotice, MetadataChange, Notice } from 'core-client';
import { action, computed, runInAction } from 'mobx';
import { LOAD_STATES, type LoadState } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { isLoaded } from '../../app/loadStates';
import { readRecords } from '../../app/records/readRecords';
import { getChatClient } from '../../app/session/coreClient';
import { observed } from '../../app/state/model';
import {
  compareByTime,
  findNewestMessage,
  findOldestMessage,
  sortMessagesByTimestamp,
} from '../../messaging/messages/timeOrder';
import { liveEvents } from '../../messaging/stores/liveEvents';
import { navigateAction } from '../../shell/navigation/navigationActions';
import type { InAppNotification } from '../InAppNotification';
import { PushRegistration } from '../push/PushRegistration';
import { CONVERSATION_JID, ID_TELL_A_FRIEND } from './noticeKinds';
import { XmppNotification } from './XmppNotification';

const { ERROR, LOADED, LOADING, LOADING_MORE, NOT_LOADED } = LOAD_STATES;
const PAGE_SIZE = 50;

/** The notices that the service posts to the user, and how many of them are new. */
export abstract class NoticeFeed extends PushRegistration {
  @observed accessor unreadNotificationsCount = 0;
  @observed accessor xmppNotifications: readonly XmppNotification[] = [];
  @observed accessor xmppNotificationsLoadingState: LoadState = NOT_LOADED;
  /** The notice whose dialog is open. */
  @observed accessor activeModalXmppNotification: XmppNotification | null = null;

  /** The newest notice that the user has seen, until the service knows. */
  private unconfirmedSeenId: Id | undefined;

  protected abstract addNotification(notification: InAppNotification): void;

  override init(): void {
    super.init();
    getChatClient().then((chat) => {
      liveEvents.follow(chat, 'kv:notification', (record) => this.receiveNotice(record));
      liveEvents.follow(chat, 'kv:carbon:sent', (copy) => this.onSeenElsewhere(copy));
      liveEvents.follow(chat, 'kv:metadata-changed', (change) => this.onReadElsewhere(change));
    });
  }

  @action
  override resetState(): void {
    super.resetState();
    this.unreadNotificationsCount = 0;
    this.xmppNotifications = [];
    this.xmppNotificationsLoadingState = NOT_LOADED;
    this.activeModalXmppNotification = null;
    this.unconfirmedSeenId = undefined;
  }

  @computed
  get existingXmppNotificationIds(): Set<string | null> {
    return new Set(this.xmppNotifications.map(({ id }) => id));
  }

  get oldestXmppNotification(): XmppNotification | null {
    return findOldestMessage(this.xmppNotifications) ?? null;
  }

  get lastXmppNotification(): XmppNotification | null {
    return findNewestMessage(this.xmppNotifications) ?? null;
  }

  /** The newest first. */
  @computed
  get renderedXmppNotifications(): readonly XmppNotification[] {
    return sortMessagesByTimestamp(this.xmppNotifications).reverse();
  }

  get isXmppNotificationsInitiallyLoaded(): boolean {
    return isLoaded(this.xmppNotificationsLoadingState);
  }

  // Loading

  /** The newest notices, and how many are new. Never fails. */
  async loadXmppNotifications(): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    this.xmppNotificationsLoadingState = LOADING;
    try {
      await this.confirmSeen().catch(() => {});
      const notifications = await this.getXmppNotifications();
      const unread = notifications[0] ? await this.getUnreadNotificationsCount(notifications[0].convId) : 0;
      userStore.throwIfOtherUser(session);
      // Notices that came before the answer are part of its count, and must not change it again.
      liveEvents.applyWaiting();
      runInAction(() => {
        this.takeNewestPage(notifications);
        this.unreadNotificationsCount = unread;
        this.xmppNotificationsLoadingState = LOADED;
      });
    } catch (error) {
      const isCancelled = handleApiError({ error, errorHandled: true });
      if (!isCancelled && session === userStore.uniqueLocalId) {
        this.xmppNotificationsLoadingState = ERROR;
      }
    }
  }

  private async getUnreadNotificationsCount(conversationId: Id): Promise<number> {
    const client = await getChatClient();
    return (await client.getConversationById(conversationId))?.unread_count ?? 0;
  }

  /** The page before the oldest notice. Never fails. */
  async loadMoreXmppNotifications(): Promise<void> {
    const { oldestXmppNotification } = this;
    if (!oldestXmppNotification) {
      return;
    }
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    this.xmppNotificationsLoadingState = LOADING_MORE;
    let page: readonly XmppNotification[] = [];
    try {
      page = await this.getXmppNotifications(oldestXmppNotification.messageArchiveId);
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
    if (session === userStore.uniqueLocalId) {
      runInAction(() => {
        this.appendXmppNotifications(page);
        this.xmppNotificationsLoadingState = LOADED;
      });
    }
  }

  private async getXmppNotifications(before?: ArchiveId): Promise<XmppNotification[]> {
    const client = await getChatClient();
    const { messages } = await client.getMessages<Notice>(CONVERSATION_JID, false, PAGE_SIZE, before);
    return readRecords(messages, XmppNotification.deserialize);
  }

  /** What is held may have been read elsewhere; and after a long time away there would be a gap behind the page. */
  private takeNewestPage(page: readonly XmppNotification[]): void {
    const read = new Set(page.filter(({ isUnread }) => !isUnread).map(({ id }) => id));
    const isJoined = page.some(({ id }) => this.existingXmppNotificationIds.has(id));
    const newest = findNewestMessage(page);
    if (!isJoined && newest) {
      // What has come while the page was on its way belongs before it.
      this.xmppNotifications = this.xmppNotifications.filter((held) => compareByTime(held, newest) > 0);
    }
    for (const notification of this.xmppNotifications) {
      if (read.has(notification.id)) {
        notification.markAsRead();
      }
    }
    this.appendXmppNotifications(page);
  }

  private appendXmppNotifications(notifications: readonly XmppNotification[]): void {
    const known = new Set(this.existingXmppNotificationIds);
    const added = notifications.filter(({ id }) => !known.has(id) && known.add(id));
    this.xmppNotifications = [...this.xmppNotifications, ...added];
  }

  // Following

  private receiveNotice(record: LiveNotice): void {
    const archiveId = record.stanza_id?.id ?? record.archiveId;
    const notification = XmppNotification.deserialize({ ...record, archiveId });
    if (notification) {
      this.addNewXmppNotification(notification);
    }
  }

  @action
  addNewXmppNotification(notification: XmppNotification): void {
    if (this.existingXmppNotificationIds.has(notification.messageId)) {
      return;
    }
    this.appendXmppNotifications([notification]);
    this.unreadNotificationsCount += 1;
    if (notification.criticality !== 'normal') {
      this.addNotification(notification);
    }
  }

  /** The user has looked at the notices on another device. One may have come since. */
  private async onSeenElsewhere(copy: CarbonCopy): Promise<void> {
    if (copy.mtype === 'marker' && copy.conv_id === this.xmppNotifications[0]?.convId) {
      const unread = await this.stores.userStore.ask(() => this.getUnreadNotificationsCount(copy.conv_id));
      liveEvents.applyWaiting();
      this.unreadNotificationsCount &&= unread;
    }
  }

  /** The user has opened a notice on another device. */
  private onReadElsewhere({ metadata, action: { archive_id } }: MetadataChange): void {
    if (metadata.read) {
      this.xmppNotifications.find(({ messageArchiveId }) => messageArchiveId === archive_id)?.markAsRead();
    }
  }

  // Reading

  @action
  showXmppNotification(notification: XmppNotification): void {
    this.markXmppNotificationAsRead(notification).catch(() => {});
    this.unreadNotificationsCount = 0;
    if (notification.type === ID_TELL_A_FRIEND) {
      this.stores.navigationStore.dispatch(navigateAction('NotificationCustomDetails', { notification }));
    } else {
      this.activeModalXmppNotification = notification;
    }
  }

  hideXmppNotification(): void {
    this.activeModalXmppNotification = null;
  }

  async markXmppNotificationAsRead(notification: XmppNotification): Promise<void> {
    if (notification.isUnread) {
      await this.markOpened(notification);
    }
    await this.markConversationAsRead();
  }

  private async markOpened(notification: XmppNotification): Promise<void> {
    notification.markAsRead();
    const { convId, messageArchiveId } = notification;
    try {
      const client = await getChatClient();
      await client.markMessageAsRead({
        conv_id: convId,
        conv_jid: CONVERSATION_JID,
        message_archive_id: messageArchiveId,
      });
    } catch (error) {
      notification.markAsUnread();
      throw error;
    }
  }

  /** The user has seen the notices, up to the newest. */
  async markConversationAsRead(): Promise<void> {
    const { lastXmppNotification } = this;
    if (this.isXmppNotificationsInitiallyLoaded && lastXmppNotification) {
      this.unreadNotificationsCount = 0;
      this.unconfirmedSeenId = lastXmppNotification.messageId;
      await this.confirmSeen();
    }
  }

  private async confirmSeen(): Promise<void> {
    const { unconfirmedSeenId } = this;
    if (unconfirmedSeenId) {
      const client = await getChatClient();
      await client.confirmMessageDisplayed(CONVERSATION_JID, unconfirmedSeenId);
      if (this.unconfirmedSeenId === unconfirmedSeenId) {
        this.unconfirmedSeenId = undefined;
      }
    }
  }
}
