import type { Id } from 'core-client';
import { action } from 'mobx';
import { intl } from '../../app/language/intl';
import { getCoreClient } from '../../app/session/coreClient';
import { MP_IN_PAGE_EVENT_PURPOSE } from '../../app/usage/AnalyticsService';
import { PinPurpose } from './PinPurpose';
import { requestNumberPin } from './requestNumberPin';
import { pinMessages } from './texts';

/** Proves that one of the signed-in user's numbers is the user's own. */
export class OwnNumberPin extends PinPurpose {
  readonly verificationError = pinMessages.verifyRequestError;

  /** Names the PIN that was sent last, once that is not the one with which the screen was opened. */
  private verifyPhoneNumberAuthId: Id | undefined;

  override get reported() {
    const mobileNumber = this.navigation.params.phone?.number;
    return { purpose: MP_IN_PAGE_EVENT_PURPOSE.MOBILE_VERIFICATION, mobileNumber };
  }

  async verify(code: string): Promise<void> {
    const { id = '' } = this.navigation.params;
    const { Auth } = await getCoreClient();
    const { status } = await Auth.verifySmsAuth({ authId: this.verifyPhoneNumberAuthId ?? id, code });
    if (!status) {
      throw new Error(intl.formatMessage(pinMessages.verifyRequestError));
    }
    const phone = this.navigation.original('phone');
    if (phone) {
      phone.isVerified = true;
    }
  }

  async requestPin(): Promise<void> {
    this.verifyPhoneNumberAuthId = await requestNumberPin(this.navigation.params.phone!.number);
  }

  /** The result takes the place of this screen: the phone's own way back must not lead to a PIN that is used up. */
  @action
  goOn(): void {
    if (this.navigation.isOnTop) {
      this.navigation.goBack();
      this.navigation.navigate('VerifyPhoneNumberResult');
    }
  }
}
