import { isRefusal } from '../errors/apiErrors';
import { untilDone } from './untilDone';

/** As `untilDone`, for what nobody waits for and the service may refuse: that is an answer, too. Never fails. */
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
