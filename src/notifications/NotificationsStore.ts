import type { Addr, Id } from 'core-client';
import { action, computed } from 'mobx';
import { LOAD_STATES, type LoadState } from '../app/appConstants';
import { AppStateService } from '../app/events/AppStateService';
import { commonMessages } from '../app/language/commonMessages';
import { intl } from '../app/language/intl';
import { isLoaded } from '../app/loadStates';
import { makeLocalId } from '../app/localId';
import { observed, saved } from '../app/state/model';
import { PersistedStore } from '../app/stores/PersistedStore';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import type { Message } from '../messaging/messages/Message';
import {
  findNewestMessage,
  findOldestMessage,
  sortMessagesByTimestamp,
} from '../messaging/messages/timeOrder';
import { randomUUID } from '../platform/device/randomUUID';
import { type NotificationPayload, systemNotifications } from '../platform/notifications/systemNotifications';
import { type ConversationRedirectData, LinkedConversation } from '../shell/links/LinkedConversation';
import { navigateAction, resetAction } from '../shell/navigation/navigationActions';
import type { GivenParams } from '../shell/navigation/RouteParams';
import { conversationIn, linkPathOf } from './conversationLink';
import { NoticeFeed } from './feed/NoticeFeed';
import { XmppNotification } from './feed/XmppNotification';
import { InAppNotification } from './InAppNotification';
import { textOf, titleOf } from './messageNotification';
import { NotificationService } from './NotificationService';
import { PushRegistration } from './push/PushRegistration';
import { Tray } from './Tray';
import { notificationsMessages } from './texts';

/** Of the notification about a ringing call, and the name of what it holds. */
export const CALLER_ID = 'caller';
const getMessageNotificationId = (conversationId: Id) => `message_${conversationId}`;
const getConversationNotificationId = (conversationId: Id) => `conv_${conversationId}`;

/** What the user is to hear of: as banners over the screen, in the phone's tray, and in the list of notices. */
export class NotificationsStore extends PersistedStore {
  /** What waits to be seen as a banner, the oldest first. */
  @observed accessor pendingNotifications: readonly InAppNotification[] = [];

  // The notices that the service posts to the user

  @observed accessor xmppNotifications: readonly XmppNotification[] = [];
  /** How many of them are new. */
  @observed accessor unreadNotificationsCount = 0;
  @observed accessor xmppNotificationsLoadingState: LoadState = LOAD_STATES.NOT_LOADED;
  /** The oldest notice is here. */
  @observed accessor isFeedComplete = false;
  /** The notice whose dialog is open. */
  @observed accessor activeModalXmppNotification: XmppNotification | null = null;

  /** By which the service knows this installation. It outlives every session, but no move to another phone. */
  @saved accessor pushNotificationDeviceId = randomUUID();
  @saved accessor pushNotificationToken: string | null = null;
  /** The service knows that token, and whose it is. */
  @saved accessor pushNotificationTokenSent = false;

  private readonly tray = new Tray();
  private readonly feed = new NoticeFeed(this);
  private readonly push = new PushRegistration(this);

  // What others ask of the parts

  readonly loadXmppNotifications = this.feed.loadXmppNotifications.bind(this.feed);
  readonly loadMoreXmppNotifications = this.feed.loadMoreXmppNotifications.bind(this.feed);
  readonly addNewXmppNotification = this.feed.addNewXmppNotification.bind(this.feed);
  readonly showXmppNotification = this.feed.showXmppNotification.bind(this.feed);
  readonly hideXmppNotification = this.feed.hideXmppNotification.bind(this.feed);
  readonly markXmppNotificationAsRead = this.feed.markXmppNotificationAsRead.bind(this.feed);
  readonly markConversationAsRead = this.feed.markConversationAsRead.bind(this.feed);
  readonly updatePushNotificationToken = this.push.updatePushNotificationToken.bind(this.push);
  readonly sendPushNotificationToken = this.push.sendPushNotificationToken.bind(this.push);
  readonly disablePushNotifications = this.push.disablePushNotifications.bind(this.push);

  override recoverState(): void {
    this.push.recoverState();
  }

  override init(): void {
    this.push.init();
    this.feed.init();
    NotificationService.init();
  }

  @action
  resetState(): void {
    this.pendingNotifications = [];
    this.clearTray();
    this.xmppNotifications = [];
    this.unreadNotificationsCount = 0;
    this.xmppNotificationsLoadingState = LOAD_STATES.NOT_LOADED;
    this.isFeedComplete = false;
    this.activeModalXmppNotification = null;
    this.pushNotificationToken = null;
    this.pushNotificationTokenSent = false;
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

  /** Everything was loaded anew, so it is known what is unread. */
  updateAppBadge(): void {
    NotificationService.updateAppBadge();
    this.removeReadNotifications();
  }

  private get isOutOfAppNotification(): boolean {
    return AppStateService.isBackground;
  }

  // Adding

  /** `forceInApp`: a banner that waits for the user to come back, and never a notification in the tray. */
  @action
  addNotification(notification: InAppNotification, forceInApp = false): void {
    this.removeNotificationWithId(notification.id);
    if (!this.isOutOfAppNotification || forceInApp) {
      // The banner of a message takes the place of the former one's: more would cover what the user is at.
      const others = this.pendingNotifications.filter((one) => !(notification.isMessage && one.isMessage));
      this.pendingNotifications = [...others, notification];
    } else if (this.stores.userStore.globalNotifications.enabled) {
      this.showLocalXmppNotification(notification);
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
        text: textOf(message, conversation),
        conversation,
        // The conversation's own picture would be that of the answered message's author.
        author: conversation.isSubConversation ? message.messageAuthor : undefined,
        archiveId: message.archiveIdIsLocal ? undefined : message.archiveId,
      }),
    );
  }

  /** Offers the conversation to the user, until the offer ends. */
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

  /** `member`: the user, unless it was a guest, who has nothing to sign in with. */
  handleExpiredSession(member?: GivenParams['guestUserInvitationParams']): void {
    const { navigationStore } = this.stores;
    const { params, routeName } = navigationStore.getActiveRoute();
    if (routeName === 'ConversationInvitation') {
      // It is looked at anew, now that nobody is signed in.
      const invitation = { token: params?.token, guestUserInvitationParams: member };
      navigationStore.dispatch(resetAction(navigateAction(routeName, invitation)));
      return;
    }
    navigationStore.reset();
    const text = member ? commonMessages.sessionExpired : notificationsMessages.guestSessionExpired;
    this.addTextNotification(intl.formatMessage(text));
  }

  /** Names who calls while the call's screen is out of sight. Undefined: nobody does any more. */
  showCaller(name: string | undefined): void {
    if (name === undefined) {
      this.tray.hide(CALLER_ID);
    } else if (this.stores.userStore.globalNotifications.enabled) {
      const text = intl.formatMessage(notificationsMessages.callChannel);
      this.tray.show({ id: CALLER_ID, title: name, text, payload: { [CALLER_ID]: true } });
    }
  }

  // Removing

  removePendingNotification(removed: InAppNotification): void {
    this.pendingNotifications = this.pendingNotifications.filter((notification) => notification !== removed);
  }

  private removeNotificationWithId(id: string | null): void {
    this.tray.hide(id ?? '');
    const pending = this.pendingNotifications.find((notification) => notification.id === id);
    if (pending) {
      this.removePendingNotification(pending);
    }
  }

  /** The user has the conversation before them, or no longer takes part in it. */
  removeMessageNotification(conversationId: Id): void {
    const id = getMessageNotificationId(conversationId);
    this.pendingNotifications = this.pendingNotifications.filter((notification) => notification.id !== id);
    this.tray.hideWhere((shown) => shown.id === id || conversationIdIn(shown.payload) === conversationId);
  }

  /** The service asks the user no longer: the banner fades out. */
  removeConversationNotification(conversationId: Id): void {
    const id = getConversationNotificationId(conversationId);
    this.tray.hide(id);
    const shown = this.pendingNotifications.find((notification) => notification.id === id);
    if (shown) {
      shown.ttlExpired = true;
    }
  }

  /** The user has seen all notices. */
  removeNotices(): void {
    this.tray.hideWhere(({ id, text, title }) =>
      this.xmppNotifications.some(
        (notice) => notice.id === id || (notice.title === title && notice.text === text),
      ),
    );
  }

  /** What waits in the tray may have been read elsewhere while the app heard of nothing. Never fails. */
  private async removeReadNotifications(): Promise<void> {
    if (!this.unreadNotificationsCount) {
      this.removeNotices();
    }
    const shown = await systemNotifications.getShown().catch(() => []);
    const links = new Map(shown.map(({ payload }) => [conversationIdIn(payload), conversationIn(payload)]));
    for (const [id, link] of links) {
      if (id && link && (await this.isRead(link))) {
        this.removeMessageNotification(id);
      }
    }
  }

  private async isRead(link: ConversationRedirectData): Promise<boolean> {
    const { child, childId, isCsg, target, targetId } = new LinkedConversation(link);
    const held = childId === null ? target : child;
    if (held) {
      return held.unreadMessagesCount === 0;
    }
    try {
      return isCsg
        ? await this.isWithColleague(targetId)
        : !(await this.stores.conversationsStore.countUnread({
            id: link.id!,
            isInternalNote: false,
            isSubConversation: childId !== null,
            parentConversationId: link.parentConvId ?? '',
          }));
    } catch {
      return false;
    }
  }

  /** Of the customers who wait only some are loaded, so one that isn't may still wait for anybody. */
  private async isWithColleague(jid: Addr): Promise<boolean> {
    const { userStore } = this.stores;
    const { assigned, closed_at, suggested } = await userStore.ask(async ({ XMPP }) =>
      (await XMPP.getClient()).CSG.getConversation(jid),
    );
    const agent = assigned || suggested;
    return !!closed_at || (!!agent && agent !== userStore.jid);
  }

  // The phone's tray

  clearTray(): void {
    this.tray.hideAll();
  }

  private showLocalXmppNotification(notification: InAppNotification): void {
    const { id, title, text } = notification;
    this.tray.show({ id: id ?? '', title: title ?? '', text: text ?? '', payload: payloadOf(notification) });
  }
}

function conversationIdIn(payload: NotificationPayload): Id | undefined {
  const { id, jid } = conversationIn(payload) ?? {};
  return id ?? jid?.split('@')[0];
}

/** As a push about the same has it. */
function payloadOf(notification: InAppNotification): NotificationPayload {
  const { archiveId, conversation } = notification;
  const link = conversation ? linkPathOf(conversation) : undefined;
  const payload =
    notification instanceof XmppNotification
      ? {
          'android-link': notification.androidLink,
          'ios-link': notification.iosLink,
          'external-link': notification.externalLink,
        }
      : { 'android-link': link, 'ios-link': link, 'message-archive-id': link && archiveId };
  // An iPhone shows no notification that holds something unset.
  return Object.fromEntries(Object.entries(payload).filter(([, value]) => value));
}
