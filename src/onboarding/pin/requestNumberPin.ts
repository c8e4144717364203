import type { Id } from 'core-client';
import { getRealApiErrorMessage } from '../../app/errors/apiErrors';
import { getCoreClient } from '../../app/session/coreClient';
import {
  AnalyticsService,
  MP_IN_PAGE_EVENT_PURPOSE,
  MP_IN_PAGE_EVENT_STATUS,
  MP_IN_PAGE_EVENT_TYPE,
} from '../../app/usage/AnalyticsService';

/** Has a PIN sent to one of the signed-in user's numbers. Yields the id that has to come back with it. */
export async function requestNumberPin(mobileNumber: string): Promise<Id> {
  const request = {
    eventType: MP_IN_PAGE_EVENT_TYPE.VERIFICATION_PIN_REQUESTED,
    purpose: MP_IN_PAGE_EVENT_PURPOSE.MOBILE_VERIFICATION,
    mobileNumber,
  };
  try {
    const { Auth } = await getCoreClient();
    const { auth_id } = await Auth.verifyMobileNumber(mobileNumber);
    AnalyticsService.pushInPageEvent({ ...request, apiResponseStatus: MP_IN_PAGE_EVENT_STATUS.SUCCESS });
    return auth_id;
  } catch (error) {
    AnalyticsService.pushInPageEvent({
      ...request,
      apiResponseStatus: MP_IN_PAGE_EVENT_STATUS.FAILED,
      apiResponseReason: getRealApiErrorMessage(error),
    });
    throw error;
  }
}
