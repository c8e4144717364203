import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type ConversationInvitee, CoreClient, registerTransport } from 'core-client';
import type { Link } from 'core-client/wire';
import { when } from 'mobx';
import { Service } from '../../service/src/service';
import type { Settings } from '../../service/src/settings';
import { inProcessTransport } from '../../service/src/transport/inProcess';
import { buildSettings } from '../app/buildSettings';
import { ConnectionStore } from '../app/connection/ConnectionStore';
import { AppStateService } from '../app/events/AppStateService';
import { InitialDataLoader } from '../app/initialData/InitialDataLoader';
import { forgetCoreClient, getCoreClient } from '../app/session/coreClient';
import { flushDocuments } from '../app/stores/savedDocuments';
import { setNetwork } from '../platform/device/__mocks__/network';
import { setAppState } from '../platform/lifecycle/__mocks__/appState';
import { storedCredentials } from '../platform/storage/__mocks__/credentials';
import { storedEntries, storedTexts } from '../platform/storage/__mocks__/storage';
import { type StoreRegistry, startStores, stopStores } from '../start/storeRegistry';

/** The password of all accounts of the development service. */
const PASSWORD = 'kalvora-dev';

let folder: string;
let service: Service | undefined;
let stores: StoreRegistry | undefined;
const others: CoreClient[] = [];
const links: Link[] = [];
/** Links that are dead although no side has closed them. */
const silent = new Set<Link>();
/** Messages of the service that `holdAnswers` holds back. */
let held: (() => void)[] | undefined;

registerTransport(buildSettings.CORE_ENV, {
  filesAddress: 'http://files.test',
  open(handlers) {
    if (!service) {
      handlers.onClose();
      return { send() {}, close() {} };
    }
    const link: Link = inProcessTransport(service).open({
      ...handlers,
      onText: (text) => {
        const hear = () => silent.has(link) || handlers.onText(text);
        held ? held.push(hear) : hear();
      },
    });
    links.push(link);
    return { ...link, send: (text) => silent.has(link) || link.send(text) };
  },
});

// Unref: timers of an ended app, such as retries, must not keep the test run from ending.
for (const name of ['setTimeout', 'setInterval'] as const) {
  const start = globalThis[name];
  const startAside = (...[step, delay, ...rest]: Parameters<typeof start>) => {
    const timer = start(step, delay, ...rest);
    return delay && delay >= 5000 ? timer.unref() : timer;
  };
  Object.assign(globalThis, { [name]: Object.assign(startAside, start) });
}

// Every test has a new phone and a new service.
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kalvora-test-'));
  startService();
});

afterEach(async () => {
  jest.useRealTimers();
  held = undefined;
  await stopApp();
  await Promise.all(others.splice(0).map(({ XMPP }) => XMPP.disconnect()));
  stopService();
  rmSync(folder, { recursive: true });
  clearStorage();
  setNetwork('wifi');
  setAppState('active');
});

/** Starts with the sample company, or with the data from before `stopService`. */
export function startService(settings: Partial<Settings> = {}): Service {
  service = new Service({ ...settings, database: join(folder, 'service.db') });
  return service;
}

/** For events that no client can cause: `getService().control`. */
export function getService(): Service {
  return service!;
}

/** Simulates a dead connection that nobody has noticed yet: everything that is sent is lost. */
export function silenceLinks(): void {
  for (const link of links) {
    silent.add(link);
  }
}

/** Delays all messages of the service until the returned function is called. For races and stale responses. */
export function holdAnswers(): () => void {
  held = [];
  return () => {
    const late = held ?? [];
    held = undefined;
    for (const hear of late) {
      hear();
    }
  };
}

export function cutLinks(): void {
  for (const link of links.splice(0)) {
    link.close();
  }
  silent.clear();
}

export function stopService(): void {
  cutLinks();
  service?.close();
  service = undefined;
}

/** Starts the app without its screens, with the data that earlier starts have saved on the phone. */
export async function startApp(): Promise<StoreRegistry> {
  // Only now: else unfinished work of the last app could create a client.
  forgetCoreClient();
  stores = startStores();
  const { commonStore } = stores;
  ConnectionStore.init();
  await when(() => commonStore.storesInitialized);
  AppStateService.init();
  InitialDataLoader();
  return stores;
}

/** Ends the app as the system does, which first moves it into the background. */
export async function stopApp(): Promise<void> {
  if (stores) {
    const { conversationsStore, csgConversationsStore } = stores;
    stores = undefined;
    await flushDocuments();
    conversationsStore.disposeTimeouts();
    csgConversationsStore.disposeTimeouts();
    ConnectionStore.destroy();
    await stopStores();
    const { XMPP } = await getCoreClient();
    await XMPP.disconnect();
  }
}

export async function restartApp(): Promise<StoreRegistry> {
  await stopApp();
  return startApp();
}

/** Signs in to the running app. */
export function signIn(email: string): Promise<void> {
  return stores!.userStore.login(email, PASSWORD);
}

/** Signs in somebody else, or the same user on another device, and connects them. */
export async function signInElsewhere(email: string): Promise<CoreClient> {
  const client = new CoreClient({ client_id: 'kalvora-ios', secret: '', CORE_ENV: buildSettings.CORE_ENV });
  others.push(client);
  await client.Auth.login(email, PASSWORD);
  await client.XMPP.connect();
  return client;
}

/** Invites somebody into a group, or without one into a chat. Yields the token in the link of the invitation. */
export async function inviteGuest(
  invitee: Partial<ConversationInvitee>,
  jid?: string,
  inviter = 'petra@example.com',
): Promise<string> {
  const { InviteService } = await signInElsewhere(inviter);
  await InviteService.sendConversationInvite({
    ...(jid && { jid }),
    invitee_list: [{ first_name: '', last_name: '', ...invitee }],
  });
  const [letter] = getService().control.letters({});
  return /conversation_invitation\/(\S+)/.exec(letter!.body)![1]!;
}

/** Adds Nina Ek to the team, without an event. */
export function addColleague(): void {
  getService().site.db.run(
    `INSERT INTO users (id, account_id, jid, email, first_name, last_name, password)
    SELECT 'new', account_id, 'new@chat.kalvora.example', 'new@example.com', 'Nina', 'Ek', password
    FROM users WHERE id = 'zoe'`,
  );
}

/** The next start is that of a new installation. */
export function clearStorage(): void {
  storedTexts.clear();
  storedEntries.clear();
  storedCredentials.clear();
}

/** Stops the clock. From then on, time only passes with `pass`. */
export function holdTime(): void {
  // Not faked, since the service and the client exchange their messages with them.
  jest.useFakeTimers({ doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate'] });
}

export function pass(milliseconds: number): Promise<void> {
  return jest.advanceTimersByTimeAsync(milliseconds);
}

/** Lets time pass until the work is over. */
export async function finish<Result>(work: Promise<Result>): Promise<Result> {
  let isOver = false;
  const end = () => {
    isOver = true;
  };
  work.then(end, end);
  while (!isOver) {
    await pass(50);
  }
  return work;
}
