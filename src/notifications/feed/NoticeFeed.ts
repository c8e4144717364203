/*
 * Keeps the list of notices and the count of new ones in step with the service. Pages come in
 * through `loadXmppNotifications` and `loadMoreXmppNotifications`, live notices through the events
 * followed in `init`, and both end in `appendXmppNotifications`, which drops known ids. The state
 * that is drawn belongs to the parent store; this class itself holds just the id of the newest
 * seen notice until that is confirmed. Loading notes the user before its first await and checks it
 * afterwards, so that a late response doesn't reach another user's list.
 */
import type { ArchiveId, CarbonCopy, Id, LiveNotice, MetadataChange, Notice } from 'core-client';
import { action, runInAction } from 'mobx';
import { LOAD_STATES } from '../../app/appConstants';
import { handleApiError } from '../../app/errors/apiErrors';
import { readRecords } from '../../app/records/readRecords';
import { getChatClient } from '../../app/session/coreClient';
import { StorePart } from '../../app/stores/StorePart';
import { compareByTime, findNewestMessage } from '../../messaging/messages/timeOrder';
import { liveEvents } from '../../messaging/stores/liveEvents';
import { navigateAction } from '../../shell/navigation/navigationActions';
import type { NotificationsStore } from '../NotificationsStore';
import { CONVERSATION_JID, ID_TELL_A_FRIEND } from './noticeKinds';
import { XmppNotification } from './XmppNotification';

const { ERROR, LOADED, LOADING, LOADING_MORE } = LOAD_STATES;
const PAGE_SIZE = 50;

interface NoticePage {
  notifications: readonly XmppNotification[];
  /** There are no older ones. */
  isLast: boolean;
}

/** The notices that the service posts to the user, and how many of them are new. */
export class NoticeFeed extends StorePart<
  NotificationsStore,
  | 'activeModalXmppNotification'
  | 'addNotification'
  | 'existingXmppNotificationIds'
  | 'isFeedComplete'
  | 'isXmppNotificationsInitiallyLoaded'
  | 'lastXmppNotification'
  | 'oldestXmppNotification'
  | 'unreadNotificationsCount'
  | 'xmppNotifications'
  | 'xmppNotificationsLoadingState'
> {
  /** The newest notice that the user has seen, until the service knows. */
  private unconfirmedSeenId: Id | undefined;

  init(): void {
    getChatClient().then((chat) => {
      liveEvents.follow(chat, 'kv:notification', (record) => this.receiveNotice(record));
      liveEvents.follow(chat, 'kv:carbon:sent', (copy) => this.onSeenElsewhere(copy));
      liveEvents.follow(chat, 'kv:metadata-changed', (change) => this.onReadElsewhere(change));
    });
  }

  /**
   * The id belongs to the user who saw the notice; kept any longer, it would be confirmed in the
   * next user's session.
   */
  resetState(): void {
    this.unconfirmedSeenId = undefined;
  }

  // Loading

  /** The newest notices, and how many are new. Never fails. */
  async loadXmppNotifications(): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    this.store.xmppNotificationsLoadingState = LOADING;
    try {
      // Comes before the count is asked for, which could otherwise still include notices seen
      // here. A failure doesn't stop the loading, and the id is kept for the next attempt.
      await this.confirmSeen().catch(() => {});
      const { notifications, isLast } = await this.getXmppNotifications();
      // The conversation's id is taken from a notice, so an empty page means a count of 0 without
      // a request.
      const unread = notifications[0] ? await this.getUnreadNotificationsCount(notifications[0].convId) : 0;
      userStore.throwIfOtherUser(session);
      // Duplicate: notices that arrived before the response are part of its count already.
      liveEvents.applyWaiting();
      // One action, so that observers never see the new list with the old count.
      runInAction(() => {
        this.takeNewestPage(notifications, isLast);
        this.store.unreadNotificationsCount = unread;
        this.store.xmppNotificationsLoadingState = LOADED;
      });
    } catch (error) {
      const isCancelled = handleApiError({ error, errorHandled: true });
      // Neither a cancelled request nor one of a former user may show as an error.
      if (!isCancelled && session === userStore.uniqueLocalId) {
        this.store.xmppNotificationsLoadingState = ERROR;
      }
    }
  }

  private async getUnreadNotificationsCount(conversationId: Id): Promise<number> {
    const client = await getChatClient();
    return (await client.getConversationById(conversationId))?.unread_count ?? 0;
  }

  /** The page before the oldest notice. Never fails; yields whether it has come. */
  async loadMoreXmppNotifications(): Promise<boolean> {
    const { oldestXmppNotification } = this.store;
    // Without a notice to start from there is no page before it, and the first page is the other
    // method's work.
    if (!oldestXmppNotification) {
      return false;
    }
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    this.store.xmppNotificationsLoadingState = LOADING_MORE;
    let page: NoticePage | undefined;
    try {
      page = await this.getXmppNotifications(oldestXmppNotification.messageArchiveId);
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
    // After a failure the state is `LOADED` as well, since the notices already held are still
    // valid. The caller learns of the failure from the returned false.
    if (session === userStore.uniqueLocalId) {
      runInAction(() => {
        this.appendXmppNotifications(page?.notifications ?? []);
        // Once complete, the feed stays complete; a failed page changes nothing.
        this.store.isFeedComplete ||= !!page?.isLast;
        this.store.xmppNotificationsLoadingState = LOADED;
      });
    }
    return !!page;
  }

  private async getXmppNotifications(before?: ArchiveId): Promise<NoticePage> {
    const client = await getChatClient();
    const page = await client.getMessages<Notice>(CONVERSATION_JID, false, PAGE_SIZE, before);
    const notifications = readRecords(page.messages, XmppNotification.deserialize);
    // An empty page counts as the last one, whatever the service says, or loading more could go on
    // without end. A missing `resultsExploited` also counts as the end.
    return { notifications, isLast: !notifications.length || (page.resultsExploited ?? true) };
  }

  /** Stale: older notices may have been read elsewhere. Those that don't join the page are dropped, to leave no gap. */
  private takeNewestPage(page: readonly XmppNotification[], isLast: boolean): void {
    const read = new Set(page.filter(({ isUnread }) => !isUnread).map(({ id }) => id));
    // Has to be checked before the page is appended, as its ids would all be known afterwards.
    const isJoined = page.some(({ id }) => this.store.existingXmppNotificationIds.has(id));
    const newest = findNewestMessage(page);
    // With 1 to 50 held and a page of 101 to 150, the held ones go, while a live 151 stays. With a
    // page of 41 to 90 the two overlap, and all are kept. An empty page has no newest notice, and
    // drops nothing.
    if (!isJoined && newest) {
      // Race: notices that have arrived since the request are newer than the page, and stay.
      this.store.xmppNotifications = this.store.xmppNotifications.filter(
        (held) => compareByTime(held, newest) > 0,
      );
    }
    // A joined page keeps what was known about the oldest end. Otherwise the older notices were
    // dropped, and only the page itself can tell whether more exist.
    this.store.isFeedComplete = isLast || (isJoined && this.store.isFeedComplete);
    // Appending skips known ids, so the page's newer read state has to be carried over to the
    // objects held. It goes one way: a notice read here isn't made unread by the page.
    for (const notification of this.store.xmppNotifications) {
      if (read.has(notification.id)) {
        notification.markAsRead();
      }
    }
    this.appendXmppNotifications(page);
  }

  private appendXmppNotifications(notifications: readonly XmppNotification[]): void {
    const known = new Set(this.store.existingXmppNotificationIds);
    // `add` returns the set, which is truthy, so the filter also drops repeats within the batch:
    // with a known, [a, b, b] adds b once. The set is a copy, and the store's own ids aren't
    // touched.
    const added = notifications.filter(({ id }) => !known.has(id) && known.add(id));
    this.store.xmppNotifications = [...this.store.xmppNotifications, ...added];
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
    // Duplicate: a notice delivered twice must not be counted or shown as a banner again.
    if (this.store.existingXmppNotificationIds.has(notification.messageId)) {
      return;
    }
    this.appendXmppNotifications([notification]);
    this.store.unreadNotificationsCount += 1;
    // Normal notices only raise the count; the others also get a banner.
    if (notification.criticality !== 'normal') {
      this.store.addNotification(notification);
    }
  }

  /** The user has seen the notices on another device. Race: the count may already have a newer one. */
  private async onSeenElsewhere(copy: CarbonCopy): Promise<void> {
    if (copy.mtype === 'marker' && copy.conv_id === this.store.xmppNotifications[0]?.convId) {
      const unread = await this.stores.userStore.ask(() => this.getUnreadNotificationsCount(copy.conv_id));
      // Live notices that wait are counted first. Applied after the assignment, they would be
      // added to a number that may include them.
      liveEvents.applyWaiting();
      // A count that is already 0 stays 0, even if the response says 1: the user may have seen the
      // notices here in the meantime. A count of 3 takes the response's number.
      this.store.unreadNotificationsCount &&= unread;
    }
  }

  /** The user has opened a notice on another device. */
  private onReadElsewhere({ metadata, action: { archive_id } }: MetadataChange): void {
    if (metadata.read) {
      this.store.xmppNotifications
        .find(({ messageArchiveId }) => messageArchiveId === archive_id)
        ?.markAsRead();
    }
  }

  // Reading

  @action
  showXmppNotification(notification: XmppNotification): void {
    this.markXmppNotificationAsRead(notification).catch(() => {});
    // Set at once, because `markConversationAsRead` comes to it only after the request for the
    // single notice, and not at all if that fails.
    this.store.unreadNotificationsCount = 0;
    if (notification.type === ID_TELL_A_FRIEND) {
      this.stores.navigationStore.dispatch(navigateAction('NotificationCustomDetails', { notification }));
    } else {
      this.store.activeModalXmppNotification = notification;
    }
  }

  hideXmppNotification(): void {
    this.store.activeModalXmppNotification = null;
  }

  async markXmppNotificationAsRead(notification: XmppNotification): Promise<void> {
    // A notice that is already read needs no request of its own, but the whole conversation is
    // still confirmed as seen.
    if (notification.isUnread) {
      await this.markOpened(notification);
    }
    await this.markConversationAsRead();
  }

  private async markOpened(notification: XmppNotification): Promise<void> {
    // Marked before the request so that the change shows immediately, and taken back if the
    // service refuses. The error is thrown on, which also keeps the conversation from being
    // confirmed.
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
    const { lastXmppNotification } = this.store;
    // Before the first load, the last notice held needn't be the newest that exists.
    if (this.store.isXmppNotificationsInitiallyLoaded && lastXmppNotification) {
      this.store.unreadNotificationsCount = 0;
      // Remembered before it is sent, so that after a failure the next `loadXmppNotifications`
      // tries again.
      this.unconfirmedSeenId = lastXmppNotification.messageId;
      await this.confirmSeen();
    }
  }

  private async confirmSeen(): Promise<void> {
    const { unconfirmedSeenId } = this;
    if (unconfirmedSeenId) {
      const client = await getChatClient();
      await client.confirmMessageDisplayed(CONVERSATION_JID, unconfirmedSeenId);
      // Race: a newer notice may have been seen during the request, and clearing its id would lose
      // that confirmation.
      if (this.unconfirmedSeenId === unconfirmedSeenId) {
        this.unconfirmedSeenId = undefined;
      }
    }
  }
}
