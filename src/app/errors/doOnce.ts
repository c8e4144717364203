import { handleApiError, isUnanswered } from './apiErrors';

interface Step {
  /**
   * Asks the service whether it is still to be done. Fails when it must not be done any more, since others have changed
   * what the user had before their eyes.
   */
  isToDo: () => Promise<boolean>;
  /** What the app holds is up to date, so that nobody needs to ask before. */
  isKnown: boolean;
}

/** For a request that must not be carried out twice or late: when only its answer was lost, it is not sent again. */
export async function doOnce(request: () => Promise<unknown>, { isToDo, isKnown }: Step): Promise<void> {
  if (!isKnown && !(await isToDo())) {
    return;
  }
  try {
    await request();
  } catch (error) {
    if (handleApiError({ error, errorHandled: true }) || !isUnanswered(error)) {
      throw error;
    }
    if (await isToDo()) {
      await request();
    }
  }
}
