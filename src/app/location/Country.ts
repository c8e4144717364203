import type { Country as CountryRecord, Id } from 'core-client';
import { action } from 'mobx';
import { Model, saved } from '../state/model';

export class Country extends Model {
  @saved accessor id: Id | null = null;
  /** In the app's language, or in the country's own. */
  @saved accessor name: string | null = null;
  /** Three letters. */
  @saved accessor longCode: string | null = null;
  /** Two letters. */
  @saved accessor shortCode: string | null = null;
  /** The calling code, without a plus sign. */
  @saved accessor phoneCode: string | null = null;

  /** The device's address, on the country that the device is in. */
  ipAddress: string | undefined;

  @action replaceData({ id, name, longCode, shortCode, phoneCode }: Country): void {
    Object.assign(this, { id, name, longCode, shortCode, phoneCode });
  }

  static deserialize(record: CountryRecord): Country {
    return Object.assign(new Country(), {
      id: record.countryId ?? null,
      name: record.countryName ?? null,
      longCode: record.isocntryCode3Digit ?? null,
      shortCode: record.isocntryCode2Digit ?? null,
      phoneCode: record.telCountryCode ?? null,
    });
  }
}
