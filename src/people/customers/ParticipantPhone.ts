/*
 * Adds a label and a verified mark to PhoneNumber and converts the entry from and to the service's
 * record. Reading accepts a missing number, but serialize then yields null, which the caller has
 * to leave out of its list.
 */
import type { CustomerPhone } from 'core-client';
import { saved } from '../../app/state/model';
import { PhoneNumber } from '../phones/PhoneNumber';
import { phoneTypes } from '../phones/phoneTypes';

export class ParticipantPhone extends PhoneNumber {
  @saved accessor label = '';
  @saved accessor verified: boolean | null = null;

  constructor() {
    super();
    this.type = phoneTypes.REGULAR;
  }

  /** A phone without a number has no form at the service. */
  serialize(): CustomerPhone | null {
    return this.number ? { number: this.number, label: this.label, verified: this.verified ?? false } : null;
  }

  static deserialize({ number, label, verified }: Partial<CustomerPhone>): ParticipantPhone {
    const phone = new ParticipantPhone();
    phone.setNumber(number ?? '');
    phone.label = label ?? '';
    phone.verified = verified ?? null;
    return phone;
  }
}
