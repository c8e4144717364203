/*
 * Holds a user's location and converts it to and from the service's record. `SavedSettings` copies
 * a location by running both conversions in a row, so a field missing from either would be lost
 * with every edit.
 */
import type { Location } from 'core-client';
import { saved } from '../../app/state/model';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';

export class UserLocation extends StoreAwareModel {
  @saved accessor areaCode = '';
  /** Three letters. */
  @saved accessor country: string | undefined;
  /** The offset from GMT. */
  @saved accessor timezone: string | undefined;
  @saved accessor timezoneId: Location['timezone_id'];

  serialize(): Location {
    const { areaCode, country, timezone, timezoneId } = this;
    return { area_code: areaCode, country, timezone, timezone_id: timezoneId };
  }

  /**
   * Accepts a missing record too and then yields a location without country or time zone, never
   * null.
   */
  static deserialize(record: Location | null | undefined): UserLocation {
    const location = new UserLocation();
    location.areaCode = record?.area_code ?? '';
    location.country = record?.country;
    location.timezone = record?.timezone;
    location.timezoneId = record?.timezone_id;
    return location;
  }
}
