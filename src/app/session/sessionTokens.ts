import type { TokenSet } from 'core-client';
import { claimsOf } from 'core-client/session';
import { credentials } from '../../platform/storage/credentials';
import { storage } from '../../platform/storage/storage';
import { isRecord } from '../state/model';
import { readPatiently } from '../stores/readPatiently';
import { formerUserForgotten } from '../stores/savedDocuments';

const ACCESS_TOKEN_STORAGE_KEY = 'ACCESS_TOKEN_STORAGE_KEY';
const REFRESH_TOKEN_STORAGE_KEY = 'REFRESH_TOKEN_STORAGE_KEY';
const RETRY_DELAY_MS = 10_000;

export interface SessionTokens {
  accessToken?: string | undefined;
  refreshToken?: string | undefined;
}

interface SavedUser extends SessionTokens {
  decodedTokens?: Partial<TokenSet['decoded']>;
}

async function readHeldTokens(): Promise<SessionTokens> {
  const [accessToken, refreshToken] = await readPatiently(() =>
    Promise.all([credentials.read(ACCESS_TOKEN_STORAGE_KEY), credentials.read(REFRESH_TOKEN_STORAGE_KEY)]),
  );
  return { accessToken, refreshToken };
}

let saving: Promise<unknown> = Promise.resolve();
let latestSave: Promise<unknown> | undefined;

/**
 * Race: writes run one after another, else tokens that came just before a sign-out could undo it. Saved data belong to
 * whom the tokens belong to: on a full phone those of the former user may outlive the sign-out.
 */
export function saveSessionTokens(accessToken?: string, refreshToken?: string): Promise<unknown> {
  const save = saving.then(async () => {
    if (accessToken || refreshToken) {
      await formerUserForgotten();
    }
    await Promise.all([
      keep(ACCESS_TOKEN_STORAGE_KEY, accessToken),
      keep(REFRESH_TOKEN_STORAGE_KEY, refreshToken),
    ]);
  });
  latestSave = save;
  saving = save.catch(() => {
    // Retry: on a full phone, for example. The next tokens may come only after the app has ended.
    setTimeout(() => {
      if (latestSave === save) {
        saveSessionTokens(accessToken, refreshToken).catch(() => {});
      }
    }, RETRY_DELAY_MS);
  });
  return save;
}

export function clearSessionTokens(): Promise<unknown> {
  return saveSessionTokens();
}

/** Ends when nothing is left to be saved. */
export function sessionTokensSaved(): Promise<unknown> {
  return saving;
}

function keep(key: string, token: string | undefined): Promise<void> {
  return token ? credentials.write(key, token) : credentials.remove(key);
}

/**
 * The tokens of the saved session. Earlier versions kept them in the plain "user" document. And the credential storage
 * can outlive the app: without a "user" document its entries belong to a former installation, and with somebody else's
 * to a sign-in or a sign-out that was saved only in part.
 */
export async function readSessionTokens(): Promise<SessionTokens> {
  // Side by side, since the start of the app waits for both.
  const [text, held] = await Promise.all([readPatiently(() => storage.read('user')), readHeldTokens()]);
  const user: unknown = text === undefined ? undefined : JSON.parse(text);
  const { accessToken, refreshToken, ...rest } = isRecord(user) ? (user as SavedUser) : {};
  const owners = [claimsOf(held.accessToken ?? '').sub, rest.decodedTokens?.accessToken?.sub];
  const isForeign = text === undefined || (owners.every(Boolean) && owners[0] !== owners[1]);
  const isHeld = !isForeign && (held.accessToken || held.refreshToken);
  const tokens = isHeld ? held : { accessToken, refreshToken };
  try {
    if (isForeign) {
      await clearSessionTokens();
    } else if (accessToken || refreshToken) {
      await saveSessionTokens(tokens.accessToken, tokens.refreshToken);
      await storage.write('user', JSON.stringify(rest));
    }
  } catch (error) {
    console.error("An earlier version's session can't be moved", error);
  }
  return tokens;
}
