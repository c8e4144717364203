import { EVENTS } from 'core-client';
import { untilDone } from '../../app/connection/untilDone';
import { handleApiError } from '../../app/errors/apiErrors';
import { getChatClient, getCoreClient, hadSessionAtStart } from '../../app/session/coreClient';
import { installationId } from '../../app/session/installationId';
import { LoginStatus } from '../../app/session/LoginStatus';
import { StorePart } from '../../app/stores/StorePart';
import { randomUUID } from '../../platform/device/randomUUID';
import type { NotificationsStore } from '../NotificationsStore';

const PUSH_DEVICE_ID = 'PUSH_DEVICE_ID';

/** Tells the service where to push what happens while the app is closed. */
export class PushRegistration extends StorePart<
  NotificationsStore,
  'pushNotificationDeviceId' | 'pushNotificationToken' | 'pushNotificationTokenSent'
> {
  override recoverState(): void {
    if (!hadSessionAtStart()) {
      // A backup brings the saved id to another phone. With one id for two, the service would push to one of them alone.
      this.store.pushNotificationDeviceId = randomUUID();
    }
  }

  init(): void {
    this.sendPushNotificationToken();
    getCoreClient().then(({ Events }) => Events.on(EVENTS.LOGIN, () => this.sendPushNotificationToken()));
  }

  /** Null when the phone has none. */
  updatePushNotificationToken(token: string | null): void {
    if (token === this.store.pushNotificationToken) {
      return;
    }
    this.store.pushNotificationToken = token;
    this.store.pushNotificationTokenSent = false;
    this.sendPushNotificationToken();
  }

  /** Registers this device for pushes, and retries until it is done. Never fails. */
  async sendPushNotificationToken(): Promise<void> {
    await untilDone(async () => {
      const { pushNotificationToken: token } = this.store;
      const { userStore } = this.stores;
      // During a sign-out the device would be registered for the former user.
      if (!token || this.store.pushNotificationTokenSent || userStore.loginStatus !== LoginStatus.LOGGED_IN) {
        return;
      }
      const session = userStore.uniqueLocalId;
      const deviceId = await installationId(PUSH_DEVICE_ID, this.store.pushNotificationDeviceId);
      userStore.throwIfOtherUser(session);
      this.store.pushNotificationDeviceId = deviceId;
      const client = await getChatClient();
      await client.enablePushNotifications(deviceId, token, 'fcm');
      userStore.throwIfOtherUser(session);
      this.store.pushNotificationTokenSent = token === this.store.pushNotificationToken;
    }).catch(() => {});
  }

  /** Never fails: the service forgets the device with the session, too. */
  async disablePushNotifications(): Promise<void> {
    this.store.pushNotificationTokenSent = false;
    try {
      const client = await getChatClient();
      await client.disablePushNotifications(this.store.pushNotificationDeviceId);
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }

  resetState(): void {}
}
