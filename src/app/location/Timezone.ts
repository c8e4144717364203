/*
 * Turns the service's record of a time zone into a model that can be observed; `LocationStore`
 * sorts these by `gmtOffset`.
 */
import type { Timezone as TimezoneRecord } from 'core-client';
import { action } from 'mobx';
import { observed } from '../state/model';
import { StoreAwareModel } from '../stores/StoreAwareModel';

export class Timezone extends StoreAwareModel {
  /** Begins with whole hours. */
  @observed accessor gmtOffset: string | undefined;
  /**
   * A number, unlike the ids of countries and languages.
   */
  @observed accessor id: number | undefined;
  @observed accessor name: string | undefined;
  /** The offset from GMT while it lasts. */
  @observed accessor daylightSavingTime: string | undefined;

  @action replaceData({ gmtOffset, id, name, daylightSavingTime }: Timezone): void {
    Object.assign(this, { gmtOffset, id, name, daylightSavingTime });
  }

  /**
   * The id comes as text, "12" becoming 12. A zone without daylight saving time leaves that field
   * undefined.
   */
  static deserialize(record: TimezoneRecord): Timezone {
    return Object.assign(new Timezone(), {
      gmtOffset: record.gmt_offset,
      id: Number.parseInt(record.zone_id, 10),
      name: record.zone_name,
      daylightSavingTime: record.daylight_saving_time?.gmt_offset,
    });
  }
}
