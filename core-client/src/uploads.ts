import type { CoreEvents, Failure } from './contract/index.ts';
import type { Emitter } from './emitter.ts';
import { CoreFailure, connectionLost, isRefusal, notSignedIn, timedOut } from './failure.ts';
import type { Session } from './session.ts';

/** In milliseconds. Large files take long on slow networks. */
const UPLOAD_LIMIT = 600_000;
const FIRST_PATIENCE = 10_000;

/** Uploads files. */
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
   * Retry: neither the progress of an upload nor a dead connection can be observed. So when the chat has had to
   * reconnect, the file is sent once more, while the earlier attempt goes on, as it may only be slow. The first that
   * succeeds counts. The delay is doubled each time, since parallel attempts slow each other down.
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
