import { EVENTS } from 'core-client';
import { reaction, when } from 'mobx';
import { NOTIFICATION_VIBRATE_LENGTH_MS } from '../app/appConstants';
import { ConnectionStore } from '../app/connection/ConnectionStore';
import { handleApiError } from '../app/errors/apiErrors';
import { AppStateService } from '../app/events/AppStateService';
import { appEventNames, EventBus } from '../app/events/eventBus';
import { whenInFront } from '../app/events/whenInFront';
import { intl } from '../app/language/intl';
import { getCoreClient } from '../app/session/coreClient';
import { LoginStatus } from '../app/session/LoginStatus';
import { StoreAwareModel } from '../app/stores/StoreAwareModel';
import type { AnyConversation } from '../messaging/conversations/AnyConversation';
import type { Message } from '../messaging/messages/Message';
import { badge } from '../platform/notifications/badge';
import { pushMessaging } from '../platform/notifications/pushMessaging';
import { systemNotifications } from '../platform/notifications/systemNotifications';
import { vibration } from '../platform/notifications/vibration';
import { isWanted } from './isWanted';
import { SoundService } from './SoundService';
import { NOTIFICATIONS_CHANNEL } from './Tray';
import { notificationsMessages } from './texts';

const RETRY_DELAY_MS = 60_000;

interface InConversation {
  conversation: AnyConversation;
}

/** Turns events into sounds, vibration and notifications, and keeps the push token and the app's badge up to date. */
class Notifications extends StoreAwareModel {
  private endings: (() => void)[] = [];
  private renewal = Promise.resolve();
  private retryTimer: ReturnType<typeof setTimeout> | undefined;

  /** Runs once, and not with the screens: messages also come while Android has taken these down. */
  async init(): Promise<void> {
    EventBus.on(appEventNames.INITIAL_LOGIN, this.resetFCMToken);
    EventBus.on(appEventNames.OUTGOING_MESSAGE_NOTIFICATION, this.notifyOutgoingMessage);
    EventBus.on(appEventNames.INCOMING_MESSAGE_NOTIFICATION, this.notifyIncomingMessage);
    EventBus.on(appEventNames.NEW_UNASSIGNED_CONVERSATION, this.notifyNewUnassignedConversation);
    EventBus.on(appEventNames.CONVERSATION_SUGGESTED_TO_ME, this.notifyConversationSuggestedToMe);
    EventBus.on(appEventNames.CONVERSATION_UNSUGGESTED, this.onConversationUnsuggested);
    EventBus.on(appEventNames.CALL_TRANSFERRED, this.notifyCallTransferred);
    this.endings.push(
      // Not at once when somebody is signed in: the unread counts are still to be loaded.
      reaction(() => this.unreadCount, this.updateAppBadge, { fireImmediately: !this.isSignedIn }),
      reaction(
        () => this.stores.notificationsStore.unreadNotificationsCount > 0,
        (isUnread) => isUnread || this.stores.notificationsStore.removeNotices(),
      ),
      // Android may let the phone neither ring nor vibrate then, and an iPhone does neither.
      reaction(
        () =>
          (AppStateService.isBackground ? this.stores.callsStore.ringingCalls[0] : undefined)
            ?.activeParticipantName,
        (caller) => this.stores.notificationsStore.showCaller(caller),
        { fireImmediately: true },
      ),
      pushMessaging.onNewToken((token) => this.stores.notificationsStore.updatePushNotificationToken(token)),
    );
    this.prepareTray().catch(console.error);
    if (this.stores.notificationsStore.pushNotificationToken) {
      this.learnToken().catch(console.error);
    } else {
      // Retry: the app may have ended before the last user's token was replaced.
      this.resetFCMToken();
    }
    const { Events } = await getCoreClient();
    Events.on(EVENTS.LOGOUT, this.resetFCMToken);
  }

  destroy(): void {
    clearTimeout(this.retryTimer);
    for (const end of this.endings.splice(0)) {
      end();
    }
  }

  /** Android asks for the permission only once there is a channel, and only in the foreground. */
  private async prepareTray(): Promise<void> {
    await systemNotifications.createChannel({
      id: NOTIFICATIONS_CHANNEL,
      name: intl.formatMessage(notificationsMessages.notificationsChannelName),
      vibrationPattern: [0, NOTIFICATION_VIBRATE_LENGTH_MS],
    });
    await whenInFront();
    await systemNotifications.requestPermission();
  }

  private async learnToken(): Promise<void> {
    const token = await pushMessaging.getToken();
    this.stores.notificationsStore.updatePushNotificationToken(token ?? null);
  }

  /** Replaces the token, so that pushes for the former user no longer reach this phone. */
  resetFCMToken = (): Promise<void> => {
    clearTimeout(this.retryTimer);
    this.renewal = this.renewal
      .then(() => this.replaceToken())
      .catch((error) => void handleApiError({ error, errorHandled: true }));
    return this.renewal;
  };

  private async replaceToken(): Promise<void> {
    try {
      await this.renewToken();
      // Pushes for the former user may have come until now.
      this.stores.notificationsStore.clearTray();
    } catch (error) {
      handleApiError({ error, errorHandled: true });
      if (!this.isSignedIn) {
        // Retry: the service may not have heard of the sign-out, and goes on pushing.
        this.retryTimer = setTimeout(this.resetFCMToken, RETRY_DELAY_MS);
        return;
      }
      // Fallback: from now on the old one is this user's.
    }
    await this.learnToken();
  }

  /** Retry: after a sign-out without a network the token is replaced as soon as there is one. */
  private async renewToken(): Promise<void> {
    try {
      await pushMessaging.renewToken();
    } catch (error) {
      if (ConnectionStore.connected) {
        throw error;
      }
      await when(() => ConnectionStore.connected);
      await pushMessaging.renewToken();
    }
  }

  private get isSignedIn(): boolean {
    return this.stores.userStore.loginStatus === LoginStatus.LOGGED_IN;
  }

  private get unreadCount(): number {
    const { conversationsStore, csgConversationsStore, notificationsStore } = this.stores;
    return (
      notificationsStore.unreadNotificationsCount +
      conversationsStore.unreadConversationsCount +
      csgConversationsStore.unreadConversationsCount
    );
  }

  /** Shows on the app's icon how much is unread. */
  updateAppBadge = (): void => badge.set(this.unreadCount);

  // What happens

  notifyIncomingMessage = async ({ message, conversation }: { message: Message } & InConversation) => {
    const { notificationsStore, userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    if ((await isWanted(message, conversation)) && session === userStore.uniqueLocalId) {
      notificationsStore.addMessageNotification(message, conversation);
      this.playSoundAndVibrateIfNeeded(() => SoundService.playMessageNotificationSound());
    }
  };

  notifyOutgoingMessage = (): void => {
    this.playSoundIfNeeded(() => SoundService.playOutgoingMessageSound());
  };

  notifyConversationSuggestedToMe = ({ conversation }: InConversation): void => {
    this.stores.notificationsStore.addConversationNotification(conversation);
    this.playSoundAndVibrateIfNeeded(() => SoundService.playSuggestedConversationSound());
  };

  private onConversationUnsuggested = ({ conversation }: InConversation): void => {
    this.stores.notificationsStore.removeConversationNotification(conversation.id);
  };

  notifyNewUnassignedConversation = (): void => {
    this.playSoundAndVibrateIfNeeded(() => SoundService.playUnassignedConversationSound());
  };

  notifyCallTransferred = ({ destination }: { destination: string }): void => {
    this.stores.notificationsStore.addCallTransferredNotification(destination);
  };

  private playSoundIfNeeded(play: () => void): void {
    if (this.stores.userStore.inAppNotifications.sound) {
      play();
    }
  }

  /** In the background the system's own notification does both. */
  private playSoundAndVibrateIfNeeded(play: () => void): void {
    if (AppStateService.isBackground) {
      return;
    }
    this.playSoundIfNeeded(play);
    if (this.stores.userStore.inAppNotifications.vibrate) {
      vibration.start(NOTIFICATION_VIBRATE_LENGTH_MS);
    }
  }
}

export const NotificationService = new Notifications();
