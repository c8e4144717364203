/*
 * Holds a customer's postal address and converts it from and to the service's record, in which the
 * postcode is called pincode. Null stands for a part the record lacks and is written as an empty
 * text, so it comes back from a round trip as empty, not null.
 */
import type { PostalAddress } from 'core-client';
import { Model, saved } from '../../app/state/model';

export class ParticipantAddress extends Model {
  @saved accessor line1: string | null = null;
  @saved accessor line2: string | null = null;
  @saved accessor city: string | null = null;
  /** A name as it was typed, no code. */
  @saved accessor country: string | null = null;
  @saved accessor postcode: string | null = null;

  serialize(): PostalAddress {
    return {
      address_line_1: this.line1 ?? '',
      address_line_2: this.line2 ?? '',
      city: this.city ?? '',
      country: this.country ?? '',
      pincode: this.postcode ?? '',
    };
  }

  static deserialize(record: Partial<PostalAddress> | null | undefined): ParticipantAddress {
    // A null or undefined record gives an address with null in each field.
    const address = new ParticipantAddress();
    address.line1 = record?.address_line_1 ?? null;
    address.line2 = record?.address_line_2 ?? null;
    address.city = record?.city ?? null;
    address.country = record?.country ?? null;
    address.postcode = record?.pincode ?? null;
    return address;
  }
}
