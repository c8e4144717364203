/*
 * Holds the two numbers of an SMS as saved fields and maps the record's snake_case keys onto them.
 */
import { Model, saved } from '../../app/state/model';

/** The numbers between which an SMS went. */
export class SmsData extends Model {
  @saved accessor fromNumber: string | undefined;
  @saved accessor toNumber: string | undefined;

  constructor(numbers: { fromNumber?: string; toNumber?: string } = {}) {
    super();
    this.fromNumber = numbers.fromNumber;
    this.toNumber = numbers.toNumber;
  }

  /**
   * One number is enough; if both are missing or empty, the result is undefined.
   */
  static deserialize(record: { from_number?: string; to_number?: string } = {}): SmsData | undefined {
    return record.from_number || record.to_number
      ? new SmsData({ fromNumber: record.from_number, toNumber: record.to_number })
      : undefined;
  }
}
