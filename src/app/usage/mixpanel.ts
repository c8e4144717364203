import { randomUUID } from '../../platform/device/randomUUID';
import { storage } from '../../platform/storage/storage';

const SERVICE = 'https://api.mixpanel.com';
const STORAGE_KEY = 'mixpanel';
/** A phone can be offline for long; the oldest are the least missed. */
const MAX_WAITING = 500;

type Properties = Readonly<Record<string, unknown>>;

/** As whom this device reports, and what goes with every event. It outlives the app. */
interface Identity {
  deviceId: string;
  userId?: string;
  superProperties: Properties;
}

/**
 * The product analytics service, which takes events and what is known of people over HTTP. Without a project token
 * nothing leaves the device.
 */
class Mixpanel {
  private token = '';
  private identity: Identity = newIdentity();
  private waiting: { path: string; record: object }[] = [];
  private isSending = false;

  get isOn(): boolean {
    return this.token !== '';
  }

  get namesUser(): boolean {
    return this.identity.userId !== undefined;
  }

  async initialize(token: string): Promise<void> {
    this.token = token;
    if (token) {
      const saved = await storage.read(STORAGE_KEY);
      this.identity = saved ? JSON.parse(saved) : this.identity;
    }
  }

  identify(userId: string): void {
    if (userId !== this.identity.userId) {
      const $anon_distinct_id = this.distinctId;
      this.remember({ ...this.identity, userId });
      this.track('$identify', { $anon_distinct_id });
    }
  }

  /** What was reported before anybody had signed up counts for the new user. */
  alias(userId: string): void {
    this.track('$create_alias', { alias: userId });
    this.identify(userId);
  }

  registerSuperProperties(properties: Properties): void {
    const superProperties = { ...this.identity.superProperties, ...properties };
    this.remember({ ...this.identity, superProperties });
  }

  track(event: string, properties: Properties = {}): void {
    const { deviceId, userId, superProperties } = this.identity;
    this.send('/track', {
      event,
      properties: {
        ...superProperties,
        ...properties,
        token: this.token,
        time: Date.now(),
        distinct_id: this.distinctId,
        $device_id: deviceId,
        $user_id: userId,
        $insert_id: randomUUID(),
      },
    });
  }

  /** Changes what is known of the person: `$set`, `$set_once` or `$add`. */
  changePerson(change: '$set' | '$set_once' | '$add', properties: Properties): void {
    this.send('/engage', { $token: this.token, $distinct_id: this.distinctId, [change]: properties });
  }

  reset(): void {
    this.remember(newIdentity());
  }

  private get distinctId(): string {
    return this.identity.userId ?? `$device:${this.identity.deviceId}`;
  }

  private remember(identity: Identity): void {
    this.identity = identity;
    if (this.isOn) {
      storage.write(STORAGE_KEY, JSON.stringify(identity)).catch(() => {});
    }
  }

  private send(path: string, record: object): void {
    if (this.isOn) {
      this.waiting = [...this.waiting, { path, record }].slice(-MAX_WAITING);
      this.sendWaiting();
    }
  }

  /** In order. Retry: what can't be sent now goes out with the next event. */
  private async sendWaiting(): Promise<void> {
    if (this.isSending) {
      return;
    }
    this.isSending = true;
    try {
      for (let next = this.waiting[0]; next; next = this.waiting[0]) {
        const { status } = await fetch(SERVICE + next.path, {
          method: 'POST',
          // A form needs no CORS preflight.
          headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
          body: `data=${encodeURIComponent(JSON.stringify([next.record]))}`,
        });
        if (status >= 500) {
          break;
        }
        const sent = next;
        this.waiting = this.waiting.filter((other) => other !== sent);
      }
    } catch {
      // No network.
    } finally {
      this.isSending = false;
    }
  }
}

function newIdentity(): Identity {
  return { deviceId: randomUUID(), superProperties: {} };
}

export const mixpanel = new Mixpanel();
