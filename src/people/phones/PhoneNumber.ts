import { action, runInAction } from 'mobx';
import { makeLocalId } from '../../app/localId';
import { getCoreClient } from '../../app/session/coreClient';
import { saved } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { isMatchingPhoneNumber, isNormalizedNumber, isSamePhoneNumber } from './phoneNumberHelpers';
import { phoneTypes } from './phoneTypes';

export class PhoneNumber extends StoreAwareModel {
  @saved accessor id = makeLocalId();
  /** As it was entered or received. */
  @saved accessor number = '';
  /** The E.164 form, which only the service works out. */
  @saved accessor normalizedNumber = '';
  /** Three letters, from the service too. */
  @saved accessor countryCode = '';
  @saved accessor isValid = true;
  @saved accessor type = '';

  get country() {
    return this.stores.locationStore.getCountryByLongCountryCode(this.countryCode);
  }

  get isRegular(): boolean {
    return this.type === phoneTypes.REGULAR;
  }

  get isNormalized(): boolean {
    return this.getNormalizedNumber() !== '';
  }

  getNormalizedNumber(): string {
    return this.normalizedNumber || (isNormalizedNumber(this.number) ? this.number : '');
  }

  /** What the service said of the former number doesn't hold any more. */
  @action setNumber(number: string): void {
    this.number = number;
    this.normalizedNumber = '';
    this.isValid = true;
  }

  isSamePhoneNumber(number: string): boolean {
    return isSamePhoneNumber(this.number, number);
  }

  isMatchingPhoneNumber(number: string): boolean {
    return isMatchingPhoneNumber(this.number, number);
  }

  /** What the service has said of the same number: a new record doesn't have it. */
  @action takeOverLocation(known: readonly PhoneNumber[]): void {
    const same = known.find(({ number }) => number === this.number);
    if (same) {
      this.countryCode = same.countryCode;
      this.normalizedNumber = same.normalizedNumber;
      this.isValid = same.isValid;
    }
  }

  /** Asks the service for the country, the E.164 form and the validity of each phone's number. */
  static async updateBasicPhonesLocationData(phones: readonly PhoneNumber[] | undefined): Promise<void> {
    if (!phones?.length) {
      return;
    }
    const { LocationService } = await getCoreClient();
    const answers = await LocationService.getPhoneNumbersLocation(
      phones.map(({ number }) => number),
      StoreAwareModel.stores.userStore.location.country ?? '',
    );
    if (phones.some((_, place) => !answers[place])) {
      throw new Error('The look-up of phone numbers left one out');
    }
    runInAction(() => {
      phones.forEach((phone, place) => {
        const { country_code, formats, valid } = answers[place]!;
        phone.countryCode = country_code;
        phone.normalizedNumber = formats?.e164 ?? '';
        phone.isValid = valid;
      });
    });
  }
}
