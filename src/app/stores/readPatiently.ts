import { whenInFront } from '../events/whenInFront';

const PAUSES_MS = [50, 200, 800];

/** Retries a read a few times, since storage can be busy or locked for a moment. */
export async function readPatiently<Result>(read: () => Promise<Result>): Promise<Result> {
  for (const pause of PAUSES_MS) {
    try {
      return await read();
    } catch {
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
  }
  // A push can start the app before the phone was unlocked for the first time, and until then nothing can be read.
  await whenInFront();
  return read();
}
