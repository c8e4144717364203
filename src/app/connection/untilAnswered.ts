import { isRefusal } from '../errors/apiErrors';
import { untilDone } from './untilDone';

/** As `untilDone`, for work in the background: a refusal by the service ends the retries, too. Never fails. */
export async function untilAnswered(ask: () => Promise<unknown>): Promise<void> {
  const askUnlessRefused = async () => {
    try {
      await ask();
    } catch (error) {
      if (!isRefusal(error)) {
        throw error;
      }
    }
  };
  await untilDone(askUnlessRefused).catch(() => {});
}
