import type { Failure } from './contract/index.ts';
import { CoreFailure, connectionLost, notSignedIn, timedOut } from './failure.ts';
import type { Session } from './session.ts';

/** Large files over slow networks take their time, in milliseconds. */
const UPLOAD_LIMIT = 600_000;

export async function upload<Answer>(
  session: Session | undefined,
  address: string,
  form: FormData,
): Promise<Answer> {
  if (!session) throw notSignedIn();
  return session.authorise(async (accessToken) => {
    const { isAccepted, answer } = await post(address, form, accessToken);
    if (!isAccepted) throw new CoreFailure(answer as Failure);
    return answer as Answer;
  });
}

async function post(address: string, body: FormData, accessToken: string) {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), UPLOAD_LIMIT);
  try {
    const headers = { Authorization: `Bearer ${accessToken}` };
    const response = await fetch(address, { method: 'POST', headers, body, signal: limit.signal });
    return { isAccepted: response.ok, answer: await response.json() };
  } catch {
    throw limit.signal.aborted ? timedOut() : connectionLost();
  } finally {
    clearTimeout(timer);
  }
}
