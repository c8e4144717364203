import { type ChatClient, CoreClient, EVENTS, type Failure, type TokenSet } from 'core-client';
import { SESSION_REFUSED } from 'core-client/wire';
import { Platform } from 'react-native';
import { storage } from '../../platform/storage/storage';
import { buildSettings } from '../buildSettings';
import { whenInFront } from '../events/whenInFront';
import { moveFromOlderStorage } from '../stores/moveFromOlderStorage';
import { readPatiently } from '../stores/readPatiently';
import { StoreAwareModel } from '../stores/StoreAwareModel';
import { readSessionTokens, type SessionTokens } from './sessionTokens';

/** An access token still opens the chat for this long after its expiry. */
const ACCESS_TOKEN_GRACE_MS = 60_000;

let building: Promise<CoreClient> | undefined;
let startConnection: Promise<boolean> | undefined;
let noInitialPresenceAfterNextReconnect = false;
let earlyRefresh: EarlyRefresh | undefined;
let hadTokens = false;

type EarlyRefresh = TokenSet | 'refused';

/** The app's only way to the service: one client for the life of the process, whoever signs in and out. */
export function getCoreClient(): Promise<CoreClient> {
  building ??= build();
  return building;
}

/** Conversations and presence go through the chat connection. */
export async function getChatClient(): Promise<ChatClient> {
  const { XMPP } = await getCoreClient();
  return XMPP.getClient();
}

export async function getErrorCodes(): Promise<CoreClient['ErrorCodes']> {
  return (await getCoreClient()).ErrorCodes;
}

/** The next chat connection tells nobody that the user is there. */
export function setNoInitialPresenceAfterNextReconnect(value: boolean): void {
  noInitialPresenceAfterNextReconnect = value;
}

export function getNoInitialPresenceAfterNextReconnect(): boolean {
  return noInitialPresenceAfterNextReconnect;
}

/**
 * Race: the client may renew the session, or find it refused, before the user store can save the new tokens or sign
 * out. Yields the latest of these outcomes, once.
 */
export function takeEarlyRefresh(): EarlyRefresh | undefined {
  const refresh = earlyRefresh;
  earlyRefresh = undefined;
  return refresh;
}

/**
 * Whether the phone held a session when the app started. A backup brings the documents to another phone, but no tokens:
 * without them, the documents may speak of a phone that its user goes on using.
 */
export function hadSessionAtStart(): boolean {
  return hadTokens;
}

/**
 * Makes the chat connection again if the saved session still allows it. Yields whether it is on its way: what
 * becomes of it, the client's events tell.
 */
export async function reconnect(): Promise<boolean> {
  return connectIfTokenValid(await getCoreClient());
}

/** The same for the connection that the client began when it was made; a second call reconnects. */
export async function connectAtStart(): Promise<boolean> {
  await getCoreClient();
  const connection = startConnection ?? reconnect();
  startConnection = undefined;
  return connection;
}

/** Whoever asks next gets a new client, as after a start of the app. */
export function forgetCoreClient(): void {
  building = undefined;
  earlyRefresh = undefined;
  noInitialPresenceAfterNextReconnect = false;
}

async function build(): Promise<CoreClient> {
  await moveFromOlderStorage();
  let tokens: SessionTokens = {};
  try {
    // Nobody is signed in when the "user" document can't be read.
    tokens = await readSessionTokens();
  } catch (error) {
    console.error("The saved session can't be read; the app starts signed out", error);
  }
  hadTokens = Boolean(tokens.accessToken || tokens.refreshToken);
  if (!hadTokens) {
    // A backup brings the documents to a new phone, but neither the tokens nor their key.
    earlyRefresh = 'refused';
  }
  const client = new CoreClient({
    ...tokens,
    client_id: Platform.OS === 'android' ? 'kalvora-android' : 'kalvora-ios',
    secret: buildSettings.CORE_CLIENT_SECRET,
    CORE_ENV: buildSettings.CORE_ENV,
    mayResend: (message, askedAt) => StoreAwareModel.stores.unsentStore.mayResend(message, askedAt),
  });
  client.Events.on(EVENTS.TOKENS_REFRESH_SUCCESS, (refreshed) => {
    earlyRefresh = refreshed;
  });
  client.Events.on(EVENTS.TOKENS_REFRESH_FAILURE, () => {
    earlyRefresh = 'refused';
  });
  startConnection = connectIfTokenValid(client);
  return client;
}

async function readDecodedTokens(): Promise<Partial<TokenSet['decoded']> | undefined> {
  const text = await readPatiently(() => storage.read('user'));
  return text === undefined ? undefined : JSON.parse(text)?.decodedTokens;
}

async function connectIfTokenValid(client: CoreClient): Promise<boolean> {
  const decoded = await readDecodedTokens();
  const expiry = (decoded?.accessToken?.exp ?? 0) * 1000;
  if (expiry <= Date.now() - ACCESS_TOKEN_GRACE_MS && (await isSessionOver(client))) {
    return false;
  }
  // Only in the foreground: colleagues see a connected user as present.
  await whenInFront();
  client.XMPP.connect(noInitialPresenceAfterNextReconnect).catch(() => {});
  return true;
}

/** Renews the session. Only the service can tell that it is over: the phone's clock may be wrong. */
async function isSessionOver({ Auth }: CoreClient): Promise<boolean> {
  try {
    await Auth.manualRefreshToken();
    return false;
  } catch (error) {
    // Any other failure may be temporary: the connection retries.
    return (error as Failure).code === SESSION_REFUSED;
  }
}
