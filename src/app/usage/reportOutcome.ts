/*
 * Runs a piece of work and reports its success or failure, while the caller gets the work's own
 * answer or error.
 */
import { getRealApiErrorMessage } from '../errors/apiErrors';
import { AnalyticsService, type InPageEvent, MP_IN_PAGE_EVENT_STATUS } from './AnalyticsService';

/** Carries out what the event tells of, and reports how that has ended. */
export async function reportOutcome<Answer>(
  event: InPageEvent,
  work: () => Promise<Answer>,
): Promise<Answer> {
  const { SUCCESS, FAILED } = MP_IN_PAGE_EVENT_STATUS;
  try {
    const answer = await work();
    // Not awaited, so the caller needn't wait for the lookup of the number's country.
    AnalyticsService.pushInPageEvent({ ...event, apiResponseStatus: SUCCESS });
    return answer;
  } catch (error) {
    const apiResponseReason = getRealApiErrorMessage(error);
    AnalyticsService.pushInPageEvent({ ...event, apiResponseStatus: FAILED, apiResponseReason });
    throw error;
  }
}
