import { credentials } from '../../platform/storage/credentials';
import { storage } from '../../platform/storage/storage';
import { isRecord } from '../state/model';
import { readPatiently } from '../stores/readPatiently';

const ACCESS_TOKEN_STORAGE_KEY = 'ACCESS_TOKEN_STORAGE_KEY';
const REFRESH_TOKEN_STORAGE_KEY = 'REFRESH_TOKEN_STORAGE_KEY';

export interface SessionTokens {
  accessToken?: string | undefined;
  refreshToken?: string | undefined;
}

export async function readSessionTokens(): Promise<SessionTokens> {
  const [accessToken, refreshToken] = await readPatiently(() =>
    Promise.all([credentials.read(ACCESS_TOKEN_STORAGE_KEY), credentials.read(REFRESH_TOKEN_STORAGE_KEY)]),
  );
  return { accessToken, refreshToken };
}

let saving: Promise<unknown> = Promise.resolve();

/** Race: writes run one after another, else tokens that came just before a sign-out could undo it. */
export function saveSessionTokens(accessToken?: string, refreshToken?: string): Promise<unknown> {
  const save = saving.then(() =>
    Promise.all([keep(ACCESS_TOKEN_STORAGE_KEY, accessToken), keep(REFRESH_TOKEN_STORAGE_KEY, refreshToken)]),
  );
  saving = save.catch(() => {});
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
 * Earlier versions kept the tokens in the plain "user" document. And the credential storage can outlive the app:
 * without a "user" document its entries belong to a former installation.
 */
export async function moveStoredSessionTokens(): Promise<void> {
  const text = await readPatiently(() => storage.read('user'));
  if (text === undefined) {
    await clearSessionTokens();
    return;
  }
  const user: unknown = JSON.parse(text);
  if (!isRecord(user) || !(user.accessToken || user.refreshToken)) {
    return;
  }
  const { accessToken, refreshToken, ...rest } = user;
  const held = await readSessionTokens();
  if (!held.accessToken && !held.refreshToken) {
    await saveSessionTokens(accessToken as string, refreshToken as string);
  }
  await storage.write('user', JSON.stringify(rest));
}
