import { getRealApiErrorMessage } from '../../app/errors/apiErrors';
import { intl } from '../../app/language/intl';
import { getCoreClient } from '../../app/session/coreClient';
import {
  AnalyticsService,
  MP_IN_PAGE_EVENT_PURPOSE,
  MP_IN_PAGE_EVENT_STATUS,
  MP_IN_PAGE_EVENT_TYPE,
} from '../../app/usage/AnalyticsService';
import { PinPurpose } from './PinPurpose';
import { pinMessages } from './texts';

/** Proves that one of the signed-in user's numbers is the user's own. */
export class OwnNumberPin extends PinPurpose {
  readonly verificationError = pinMessages.verifyRequestError;

  /** Names the PIN that was sent last, once that is not the one with which the screen was opened. */
  private verifyPhoneNumberAuthId: string | undefined;

  override get reported() {
    const mobileNumber = this.navigation.params.phone?.number;
    return { purpose: MP_IN_PAGE_EVENT_PURPOSE.MOBILE_VERIFICATION, mobileNumber };
  }

  async verify(code: string): Promise<void> {
    const { id = '', phone } = this.navigation.params;
    const { Auth } = await getCoreClient();
    const { status } = await Auth.verifySmsAuth({ authId: this.verifyPhoneNumberAuthId ?? id, code });
    if (!status) {
      throw new Error(intl.formatMessage(pinMessages.verifyRequestError));
    }
    if (phone) {
      phone.isVerified = true;
    }
  }

  async requestPin(): Promise<void> {
    const request = { eventType: MP_IN_PAGE_EVENT_TYPE.VERIFICATION_PIN_REQUESTED, ...this.reported };
    try {
      const { Auth } = await getCoreClient();
      const { auth_id } = await Auth.verifyMobileNumber(this.navigation.params.phone!.number);
      this.verifyPhoneNumberAuthId = auth_id;
    } catch (error) {
      AnalyticsService.pushInPageEvent({
        ...request,
        apiResponseStatus: MP_IN_PAGE_EVENT_STATUS.FAILED,
        apiResponseReason: getRealApiErrorMessage(error),
      });
      throw error;
    }
    AnalyticsService.pushInPageEvent({ ...request, apiResponseStatus: MP_IN_PAGE_EVENT_STATUS.SUCCESS });
  }

  goOn(): void {
    this.navigation.navigate('VerifyPhoneNumberResult');
  }
}
