/*
 * Adds a label to a phone number and carries it between the app and the service's records, with
 * empty strings for what a record lacks.
 */
import type { ContactPhone, ContactRecord } from 'core-client';
import { saved } from '../../app/state/model';
import { PhoneNumber } from '../phones/PhoneNumber';

export class ContactPhoneNumber extends PhoneNumber {
  @saved accessor label = '';

  /** An address book has no registered IP phones. */
  override get isRegular(): boolean {
    return true;
  }

  /**
   * The normalized number isn't sent, since it comes from the service.
   */
  serialize(): ContactPhone {
    return { phone_number: this.number, type: { value: this.type, label: this.label } };
  }

  /**
   * Must work without `this`: readRecords gets it as a bare function.
   */
  static deserialize(record: Partial<ContactRecord['phone_numbers'][number]>): ContactPhoneNumber {
    const phone = new ContactPhoneNumber();
    phone.number = record.phone_number ?? '';
    phone.normalizedNumber = record.normalized_phone_number ?? '';
    phone.type = record.type?.value ?? '';
    phone.label = record.type?.label ?? '';
    return phone;
  }
}
