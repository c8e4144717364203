import { EVENTS } from 'core-client';
import { untilDone } from '../../app/connection/untilDone';
import { handleApiError } from '../../app/errors/apiErrors';
import { getChatClient, getCoreClient, hadSessionAtStart } from '../../app/session/coreClient';
import { installationId } from '../../app/session/installationId';
import { LoginStatus } from '../../app/session/LoginStatus';
import { saved } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import { randomUUID } from '../../platform/device/randomUUID';

const PUSH_DEVICE_ID = 'PUSH_DEVICE_ID';

/** Tells the service where to push what happens while the app is closed. */
export abstract class PushRegistration extends PersistedStore {
  /** By which the service knows this installation. It outlives every session, but no move to another phone. */
  @saved accessor pushNotificationDeviceId = randomUUID();
  @saved accessor pushNotificationToken: string | null = null;
  /** The service knows that token, and whose it is. */
  @saved accessor pushNotificationTokenSent = false;

  override init(): void {
    this.sendPushNotificationToken();
    getCoreClient().then(({ Events }) => Events.on(EVENTS.LOGIN, () => this.sendPushNotificationToken()));
  }

  resetState(): void {
    this.pushNotificationToken = null;
    this.pushNotificationTokenSent = false;
  }

  /** Null when the phone has none. */
  updatePushNotificationToken(token: string | null): void {
    if (token === this.pushNotificationToken) {
      return;
    }
    this.pushNotificationToken = token;
    this.pushNotificationTokenSent = false;
    this.sendPushNotificationToken();
  }

  /** Waits for somebody to sign in if need be, and tries until it is done. Never fails. */
  async sendPushNotificationToken(): Promise<void> {
    await untilDone(async () => {
      const { pushNotificationToken: token } = this;
      const { userStore } = this.stores;
      // While nobody is signed in, or somebody on the way out, the device would be registered for the wrong one.
      if (!token || this.pushNotificationTokenSent || userStore.loginStatus !== LoginStatus.LOGGED_IN) {
        return;
      }
      const session = userStore.uniqueLocalId;
      // A backup brings the saved id to another phone. With one id for two, the service would push to one of them alone.
      const former = hadSessionAtStart() ? this.pushNotificationDeviceId : undefined;
      const deviceId = await installationId(PUSH_DEVICE_ID, former);
      userStore.throwIfOtherUser(session);
      this.pushNotificationDeviceId = deviceId;
      const client = await getChatClient();
      await client.enablePushNotifications(deviceId, token, 'fcm');
      userStore.throwIfOtherUser(session);
      this.pushNotificationTokenSent = token === this.pushNotificationToken;
    }).catch(() => {});
  }

  /** Never fails: the service forgets the device with the session, too. */
  async disablePushNotifications(): Promise<void> {
    this.pushNotificationTokenSent = false;
    try {
      const client = await getChatClient();
      await client.disablePushNotifications(this.pushNotificationDeviceId);
    } catch (error) {
      handleApiError({ error, errorHandled: true });
    }
  }
}
