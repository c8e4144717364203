/**
 * What parts of the app tell each other without holding references to one another. The service's own events come
 * through the client library instead.
 */
export const appEventNames = {
  MESSAGE_ACK_TIMEOUT: 'msg:ack:timeout',
  INCOMING_MESSAGE_NOTIFICATION: 'msg:incoming:notification',
  OUTGOING_MESSAGE_NOTIFICATION: 'msg:outgoing:notification',
  NEW_MESSAGE_ADDED: 'msg:new:added',
  CONVERSATION_BECOME_UNREAD: 'conversation:become:unread',
  CONVERSATION_SUGGESTED_TO_ME: 'conversation:suggested:me',
  CONVERSATION_UNSUGGESTED: 'conversation:unsuggested',
  NEW_UNASSIGNED_CONVERSATION: 'conversation:new:unassigned',
  CALL_TRANSFERRED: 'call:transferred',
  CONTACTS_SYNCHRONIZED: 'contacts:synchronized',
  TRANSITION_END: 'transition:end',
  INITIAL_LOGIN: 'initial:login',
  TOO_LONG_LOGIN: 'disconnected:too_long_login',
} as const;

/** The connection store's handlers, here and on the client library's hub, are released together under this name. */
export const API_NETWORK_SERVICE_EVENT_GROUP = 'network-service';

type AppEventName = (typeof appEventNames)[keyof typeof appEventNames];
type Handler = (payload: never) => void;

interface Registration {
  handler: Handler;
  group: string | undefined;
}

class AppEventBus {
  private registrations = new Map<string, Registration[]>();

  on<Payload = void>(event: AppEventName, handler: (payload: Payload) => void): void;
  on<Payload = void>(event: AppEventName, group: string, handler: (payload: Payload) => void): void;
  on(event: AppEventName, groupOrHandler: string | Handler, groupHandler?: Handler): void {
    const [group, handler] =
      typeof groupOrHandler === 'string' ? [groupOrHandler, groupHandler!] : [undefined, groupOrHandler];
    this.registrations.set(event, [...(this.registrations.get(event) ?? []), { handler, group }]);
  }

  off(event: AppEventName, handler: Handler): void {
    this.keep(event, (registration) => registration.handler !== handler);
  }

  emit(event: AppEventName, payload?: unknown): void {
    for (const { handler } of this.registrations.get(event) ?? []) {
      handler(payload as never);
    }
  }

  releaseGroup(group: string): void {
    for (const event of this.registrations.keys()) {
      this.keep(event, (registration) => registration.group !== group);
    }
  }

  /** Lets go of every handler, as the end of the app does. */
  clear(): void {
    this.registrations.clear();
  }

  private keep(event: string, isKept: (registration: Registration) => boolean): void {
    // Replaced, never changed in place: `emit` may be iterating over the former list.
    this.registrations.set(event, (this.registrations.get(event) ?? []).filter(isKept));
  }
}

export const EventBus = new AppEventBus();
