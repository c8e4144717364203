import type { AccessNumber } from 'core-client';
import { Model, saved } from '../../app/state/model';

/** A local number of the service, which the phone dials to be connected to any other. */
export class CallThruAccessNumber extends Model {
  /** Three letters. */
  @saved accessor countryCode = '';
  /** As the phone dials it. */
  @saved accessor displayNumber = '';
  @saved accessor number = '';
  @saved accessor default: boolean | 'true' = 'true';
  @saved accessor city = '';
  @saved accessor countryName = '';

  static deserialize(record: AccessNumber): CallThruAccessNumber {
    const number = new CallThruAccessNumber();
    number.countryCode = record.country;
    number.displayNumber = record.display_number;
    number.number = record.number;
    number.default = record.default;
    number.city = record.city;
    number.countryName = record.country_name;
    return number;
  }
}
