import type { VirtualNumber as Record } from 'core-client';
import { saved } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

/** A phone number that the service provides to a user or to the whole account. */
export class VirtualNumber extends StoreAwareModel {
  @saved accessor phoneNumber = '';
  @saved accessor readyToDisplayPhoneNumber = '';
  /** Three letters. */
  @saved accessor country = '';
  @saved accessor cityName = '';
  @saved accessor cliSupport = '';
  @saved accessor smsEnabled = false;

  /** Whether others may see it as the caller's number. */
  get isCliSupported(): boolean {
    return this.cliSupport === 'yes';
  }

  static deserialize(record: Record): VirtualNumber {
    const number = new VirtualNumber();
    number.phoneNumber = record.phnum ?? '';
    number.readyToDisplayPhoneNumber = record.phone_number ?? '';
    number.country = record.country ?? '';
    number.cityName = record.city_name ?? '';
    number.cliSupport = record.cli_support ?? '';
    number.smsEnabled = record.sms_enabled ?? false;
    return number;
  }
}
