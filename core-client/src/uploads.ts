import type { CoreEvents, Failure } from './contract/index.ts';
import type { Emitter } from './emitter.ts';
import { CoreFailure, connectionLost, isRefusal, notSignedIn, timedOut } from './failure.ts';
import type { Session } from './session.ts';

/** All in milliseconds. Large files over slow networks take their time. */
const UPLOAD_LIMIT = 600_000;
const FIRST_PATIENCE = 10_000;

/** Files on their way to the service. */
export class Uploads {
  private onConnected = new Set<() => void>();

  constructor(events: Emitter<CoreEvents>) {
    const tell = () => {
      for (const onConnected of this.onConnected) {
        onConnected();
      }
    };
    events.on('CONNECTED_XMPP', tell);
    events.on('RECONNECT_SUCCESS_XMPP', tell);
  }

  /**
   * Nobody tells how far an upload has come, nor that its line is dead. When the chat had to be connected anew, the file
   * therefore goes out once more, beside the earlier try, which may only be slow: whichever arrives first counts. Each
   * further try waits twice as long, since together they are slower.
   */
  async send<Answer>(session: Session | undefined, address: string, form: FormData): Promise<Answer> {
    if (!session) {
      throw notSignedIn();
    }
    const underWay = new Set<AbortController>();
    let patience = FIRST_PATIENCE;
    let nextAt = 0;
    let next: ReturnType<typeof setTimeout> | undefined;
    let limit: ReturnType<typeof setTimeout> | undefined;
    let onConnected = () => {};
    try {
      return await new Promise<Answer>((resolve, reject) => {
        const begin = async () => {
          const current = new AbortController();
          underWay.add(current);
          next = undefined;
          nextAt = Date.now() + patience;
          patience *= 2;
          try {
            resolve(await upload<Answer>(session, address, form, current.signal));
            underWay.delete(current);
          } catch (failure) {
            underWay.delete(current);
            if (isRefusal(failure) || (underWay.size === 0 && !next)) {
              reject(failure);
            }
          }
        };
        onConnected = () => {
          next ??= setTimeout(begin, nextAt - Date.now());
        };
        this.onConnected.add(onConnected);
        limit = setTimeout(() => reject(timedOut()), UPLOAD_LIMIT);
        begin();
      });
    } finally {
      this.onConnected.delete(onConnected);
      clearTimeout(limit);
      clearTimeout(next);
      for (const other of underWay) {
        other.abort();
      }
    }
  }
}

function upload<Answer>(session: Session, address: string, form: FormData, signal: AbortSignal) {
  return session.authorise(async (accessToken) => {
    const { isAccepted, answer } = await post(address, form, accessToken, signal);
    if (!isAccepted) {
      throw new CoreFailure(answer as Failure);
    }
    return answer as Answer;
  });
}

async function post(address: string, body: FormData, accessToken: string, signal: AbortSignal) {
  try {
    const headers = { Authorization: `Bearer ${accessToken}` };
    const response = await fetch(address, { method: 'POST', headers, body, signal });
    return { isAccepted: response.ok, answer: await response.json() };
  } catch {
    throw connectionLost();
  }
}
