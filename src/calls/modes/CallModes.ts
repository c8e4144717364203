import { action } from 'mobx';
import { readRecords } from '../../app/records/readRecords';
import { saved, savedList } from '../../app/state/model';
import { PersistedStore } from '../../app/stores/PersistedStore';
import { PhoneNumber } from '../../people/phones/PhoneNumber';
import { CALL_MODES, type CallMode, type MobileCallMode } from '../callConstants';
import { CallThruAccessNumber } from './CallThruAccessNumber';

const { WEBRTC, MOBILE_CALL_THRU, MOBILE_CALL_BACK } = CALL_MODES;

/** Serves the phones of all countries that have no number of their own. */
const FALLBACK_COUNTRY = 'USA';

/** How the user prefers to call, and what the service offers for it. */
export abstract class CallModes extends PersistedStore {
  @saved accessor defaultCallMode: CallMode = WEBRTC;
  @saved accessor defaultMobileCallMode: MobileCallMode = MOBILE_CALL_THRU;
  /** The user has chosen it. Until then it follows the country of the user's phone. */
  @saved accessor isMobileCallModeChosen = false;
  @savedList(() => CallThruAccessNumber) accessor callThruAccessNumbers: readonly CallThruAccessNumber[] = [];

  get contryCodeListForCallThruSupportedCountries(): string[] {
    return this.callThruAccessNumbers.map(({ countryCode }) => countryCode);
  }

  /** What the phone dials for a call-through call where it is now. */
  get localCallThruNumber(): string | undefined {
    const { locationStore, userStore } = this.stores;
    const { current } = userStore.simCountry;
    if (!current) {
      return undefined;
    }
    const country = locationStore.getCountryByShortCountryCode(current)?.longCode;
    const numberOf = (code: string | null | undefined) =>
      this.callThruAccessNumbers.find(({ countryCode }) => countryCode === code)?.displayNumber;
    return numberOf(country) ?? numberOf(FALLBACK_COUNTRY);
  }

  @action chooseMobileCallMode(mode: MobileCallMode): void {
    this.defaultMobileCallMode = mode;
    this.isMobileCallModeChosen = true;
  }

  async getCallThruAccessNumbers(force = false): Promise<void> {
    if (!force && this.callThruAccessNumbers.length) {
      return;
    }
    const records = await this.stores.userStore.ask(({ Call }) => Call.getCallThruAccessNumbers());
    this.callThruAccessNumbers = readRecords(records, CallThruAccessNumber.deserialize);
  }

  /**
   * Call-through needs an access number in the phone's country. Fallback: call-back. A choice of the user stays. Never
   * fails.
   */
  async checkCallThruSupportForPhoneCountry(phone: PhoneNumber | undefined): Promise<void> {
    const { userStore } = this.stores;
    const session = userStore.uniqueLocalId;
    try {
      await PhoneNumber.updateBasicPhonesLocationData([phone!]);
      userStore.throwIfOtherUser(session);
      if (this.isMobileCallModeChosen) {
        return;
      }
      const isSupported = this.contryCodeListForCallThruSupportedCountries.includes(phone!.countryCode);
      this.defaultMobileCallMode = isSupported ? MOBILE_CALL_THRU : MOBILE_CALL_BACK;
    } catch {
      // The mode stays as it was.
    }
  }
}
