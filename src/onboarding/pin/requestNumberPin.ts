import type { Id } from 'core-client';
import { getCoreClient } from '../../app/session/coreClient';
import { MP_IN_PAGE_EVENT_PURPOSE, MP_IN_PAGE_EVENT_TYPE } from '../../app/usage/AnalyticsService';
import { reportOutcome } from '../../app/usage/reportOutcome';

/** Has a PIN sent to one of the signed-in user's numbers. Yields the id that has to come back with it. */
export function requestNumberPin(mobileNumber: string): Promise<Id> {
  const request = {
    eventType: MP_IN_PAGE_EVENT_TYPE.VERIFICATION_PIN_REQUESTED,
    purpose: MP_IN_PAGE_EVENT_PURPOSE.MOBILE_VERIFICATION,
    mobileNumber,
  };
  return reportOutcome(request, async () => {
    const { Auth } = await getCoreClient();
    const { auth_id } = await Auth.verifyMobileNumber(mobileNumber);
    return auth_id;
  });
}
