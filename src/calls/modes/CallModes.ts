import { action } from 'mobx';
import { readRecords } from '../../app/records/readRecords';
import { StorePart } from '../../app/stores/StorePart';
import { PhoneNumber } from '../../people/phones/PhoneNumber';
import type { CallsStore } from '../CallsStore';
import { CALL_MODES, type MobileCallMode } from '../callConstants';
import { CallThruAccessNumber } from './CallThruAccessNumber';

const { MOBILE_CALL_THRU, MOBILE_CALL_BACK } = CALL_MODES;

/** Serves the phones of all countries that have no number of their own. */
const FALLBACK_COUNTRY = 'USA';

/** Finds out which ways to call the user has, and keeps the one that the user prefers. */
export class CallModes extends StorePart<
  CallsStore,
  | 'callThruAccessNumbers'
  | 'contryCodeListForCallThruSupportedCountries'
  | 'defaultMobileCallMode'
  | 'isMobileCallModeChosen'
> {
  /** What the phone dials for a call-through call where it is now. */
  get localCallThruNumber(): string | undefined {
    const { locationStore, userStore } = this.stores;
    const { current } = userStore.simCountry;
    if (!current) {
      return undefined;
    }
    const country = locationStore.getCountryByShortCountryCode(current)?.longCode;
    const numberOf = (code: string | null | undefined) =>
      this.store.callThruAccessNumbers.find(({ countryCode }) => countryCode === code)?.displayNumber;
    return numberOf(country) ?? numberOf(FALLBACK_COUNTRY);
  }

  @action chooseMobileCallMode(mode: MobileCallMode): void {
    this.store.defaultMobileCallMode = mode;
    this.store.isMobileCallModeChosen = true;
  }

  async getCallThruAccessNumbers(force = false): Promise<void> {
    if (!force && this.store.callThruAccessNumbers.length) {
      return;
    }
    const records = await this.stores.userStore.ask(({ Call }) => Call.getCallThruAccessNumbers());
    this.store.callThruAccessNumbers = readRecords(records, CallThruAccessNumber.deserialize);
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
      if (this.store.isMobileCallModeChosen) {
        return;
      }
      const isSupported = this.store.contryCodeListForCallThruSupportedCountries.includes(phone!.countryCode);
      this.store.defaultMobileCallMode = isSupported ? MOBILE_CALL_THRU : MOBILE_CALL_BACK;
    } catch {
      // The mode stays as it was.
    }
  }

  resetState(): void {}
}
