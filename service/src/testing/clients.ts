/*
 * Lets tests run a service and its clients in one process, joined by a transport that is
 * registered under an environment name. Signing in yields a device that queues the watched chat
 * events as they come, and a test takes them from the queue by name, in its own order.
 */
import {
  type Addr,
  type ChatClient,
  type ChatEvents,
  CoreClient,
  registerTransport,
  type TokenSet,
} from 'core-client';
import { Service } from '../service.ts';
import type { Settings } from '../settings.ts';
import { inProcessTransport } from '../transport/inProcess.ts';

/**
 * Counts up so that each service gets its own environment name: the first is service-1, the next
 * service-2, and clients of one don't reach the other.
 */
let services = 0;

export interface Device {
  jid: Addr;
  tokens: TokenSet;
  client: CoreClient;
  chat: ChatClient;
  /** Waits for the next event with this name that the test hasn't taken yet. */
  next<Name extends WatchedEvent>(name: Name): Promise<ChatEvents[Name][0]>;
  /** The names of events that the test hasn't taken. */
  untaken(): string[];
}

/**
 * Only these events are queued. An event missing here can't be awaited with next, and untaken
 * doesn't show it.
 */
const watched = [
  'kv:message:ack',
  'kv:chat:message',
  'kv:groupchat:message',
  'kv:carbon:sent',
  'kv:chat:state',
  'kv:chat:marker',
  'kv:metadata-changed',
  'kv:groupchat:affiliations',
  'kv:merge-view-modified',
  'kv:closed',
  'kv:csg:created',
  'kv:csg:assigned',
  'kv:csg:suggested',
  'kv:csg:closed',
  'kv:csg:chat:message',
  'kv:csg:chat:state',
  'kv:csg:chat:marker',
  'kv:ai:suggestions',
  'kv:notification',
  'jingle:incoming',
  'jingle:ringing',
  'jingle:accepted',
  'jingle:terminated',
  'jingle:remotestream:added',
  'jingle:mute',
  'jingle:unmute',
  'kv:call:call-answered',
  'kv:call:call-held',
  'kv:call:call-unheld',
  'kv:call:call-disconnected',
  'kv:call:call-transferred',
  'kv:call:participant-joined',
  'kv:call:participant-left',
  'kv:call:participant-muted',
  'kv:call:participant-unmuted',
] as const;
type WatchedEvent = (typeof watched)[number];

/** Starts a service in this process, with clients that use it like the app. */
export function startService(settings: Partial<Settings> = {}) {
  const service = new Service(settings);
  const env = `service-${++services}`;
  registerTransport(env, inProcessTransport(service));
  const clients: CoreClient[] = [];
  const newClient = () => {
    const client = new CoreClient({ client_id: 'kalvora-ios', secret: '', CORE_ENV: env });
    clients.push(client);
    return client;
  };

  async function signIn(name: string): Promise<Device> {
    const client = newClient();
    const tokens = await client.Auth.login(`${name}@example.com`, 'kalvora-dev');
    await client.XMPP.connect();
    // The listeners are attached after connecting, so the queue begins here and not at login.
    return device(tokens, client, await client.XMPP.getClient());
  }

  async function stop(): Promise<void> {
    // Covers each client from newClient, signed in or not, and lets them disconnect while the
    // service still runs.
    await Promise.all(clients.map((client) => client.XMPP.disconnect()));
    service.close();
  }

  return { service, env, newClient, signIn, stop };
}

function device(tokens: TokenSet, client: CoreClient, chat: ChatClient): Device {
  const come: { name: string; payload: unknown }[] = [];
  // Holds the wake-up of a single waiting next, so a test must await one call before it starts
  // another on the same device.
  let notify = () => {};
  for (const name of watched) {
    chat.on(name, (...[payload]: unknown[]) => {
      come.push({ name, payload });
      notify();
    });
  }
  return {
    jid: tokens.decoded.accessToken.sub as Addr,
    tokens,
    client,
    chat,
    untaken: () => come.map(({ name }) => name),
    async next<Name extends WatchedEvent>(name: Name) {
      for (;;) {
        // Takes the oldest match and leaves the rest in order: from ack, message, ack, a call for
        // the ack leaves message, ack.
        const place = come.findIndex((event) => event.name === name);
        if (place >= 0) {
          return come.splice(place, 1)[0]!.payload as ChatEvents[Name][0];
        }
        // Any watched event ends this wait, whatever its name, hence the loop that searches again.
        // There is no timeout.
        await new Promise<void>((resolve) => {
          notify = resolve;
        });
      }
    },
  };
}
