/*
 * Describes a number provided by the service, with its place, its costs and where its SMS and
 * faxes go. deserialize copies the flat fields of the record and reads the delivery settings only
 * for what is enabled. The country's name isn't stored but looked up in locationStore by its code.
 */
import type { VirtualNumber as Record } from 'core-client';
import { saved, savedModel } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { DeliveryMethod } from './DeliveryMethod';

/** A phone number that the service provides to a user or to the whole account. */
export class VirtualNumber extends StoreAwareModel {
  @saved accessor accountId: string | undefined;
  @saved accessor countryCode: string | undefined;
  @saved accessor areaCode: string | undefined;
  /** Three letters. */
  @saved accessor country = '';
  @saved accessor city: string | undefined;
  @saved accessor cliSupport = '';
  @saved accessor cityName = '';
  /** By which settings name it. */
  @saved accessor phoneNumber = '';
  @saved accessor readyToDisplayPhoneNumber = '';
  @saved accessor monthlyCost: string | undefined;
  @saved accessor costPerMinute: string | undefined;
  @saved accessor currency: string | undefined;
  @saved accessor vat: string | undefined;
  @saved accessor smsEnabled = false;
  @savedModel(() => DeliveryMethod) accessor smsSettings = new DeliveryMethod();
  @saved accessor faxEnabled = false;
  @savedModel(() => DeliveryMethod) accessor faxSettings = new DeliveryMethod();
  /** The company's own, which is not to be seen on calls of a single user. */
  branded = false;

  /** Whether others may see it as the caller's number. */
  get isCliSupported(): boolean {
    return this.cliSupport === 'yes';
  }

  get countryObj() {
    return this.stores.locationStore.getCountryByLongCountryCode(this.country);
  }

  /** Where it is from. */
  get phoneDisplayName(): string {
    const country = this.countryObj;
    // Without this, a number of unknown origin would yield a lone space instead of an empty text.
    if (!country && !this.cityName) {
      return '';
    }
    return `${country ? `${country.name} ,` : ''} ${this.cityName}`;
  }

  static deserialize(record: Record): VirtualNumber {
    // Mind the names: phnum becomes phoneNumber, while the record's phone_number is the form for
    // display. Account, codes, city and costs stay undefined when the record lacks them; the other
    // texts become empty.
    const number = Object.assign(new VirtualNumber(), {
      accountId: record.account_id,
      countryCode: record.country_code,
      areaCode: record.area_code,
      country: record.country ?? '',
      city: record.city,
      cliSupport: record.cli_support ?? '',
      cityName: record.city_name ?? '',
      phoneNumber: record.phnum ?? '',
      readyToDisplayPhoneNumber: record.phone_number ?? '',
      monthlyCost: record.recurring_fee,
      costPerMinute: record.per_min_fee,
      currency: record.currency,
      vat: record.vat_amount,
      smsEnabled: record.sms_enabled ?? false,
      faxEnabled: record.fax_enabled ?? false,
      branded: record.branded ?? false,
    });
    // When SMS aren't enabled, the settings in the record are ignored and the new DeliveryMethod
    // with "auto" stays.
    if (number.smsEnabled) {
      number.smsSettings = firstMethod(record.sms_settings);
    }
    if (number.faxEnabled) {
      number.faxSettings = firstMethod(record.fax_settings);
    }
    return number;
  }
}

/**
 * Only the first method counts. If there is none, the result has an undefined destType, not the
 * "auto" of a new DeliveryMethod.
 */
function firstMethod(settings: Record['fax_settings']): DeliveryMethod {
  return DeliveryMethod.deserialize(settings?.delivery_methods?.[0] ?? {});
}
