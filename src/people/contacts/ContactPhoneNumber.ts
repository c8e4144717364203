import type { ContactRecord } from 'core-client';
import { saved } from '../../app/state/model';
import { PhoneNumber } from '../phones/PhoneNumber';

export class ContactPhoneNumber extends PhoneNumber {
  @saved accessor label: string | null = null;

  static deserialize(record: ContactRecord['phone_numbers'][number]): ContactPhoneNumber {
    const phone = new ContactPhoneNumber();
    phone.setNumber(record.phone_number ?? '');
    phone.normalizedNumber = record.normalized_phone_number ?? '';
    phone.type = record.type?.value ?? '';
    phone.label = record.type?.label ?? null;
    return phone;
  }
}
