/*
 * Holds a user's phone and converts it from the service's record and back. The flags for calls and
 * verification are booleans here but "yes" or "no" in the record, whereas the primary flag is a
 * boolean in both. Country, E.164 form and validity aren't part of the record: a phone read from
 * it has the defaults until PhoneNumber.updateBasicPhonesLocationData has asked for them.
 */
import type { Phone } from 'core-client';
import { saved } from '../../app/state/model';
import { PhoneNumber } from './PhoneNumber';
import { phoneTypes } from './phoneTypes';

/** What an IP phone told when it registered. */
export interface SipDetails {
  registered: string;
  registeredSince: string;
  autoProvision: string;
  address: string;
  useragent: string;
  mac: string;
}

/** A phone of the signed-in user or of another team member. */
export class UserPhone extends PhoneNumber {
  @saved accessor label = '';
  @saved accessor sipDetails: SipDetails | null = null;
  @saved accessor canReceiveCalls = true;
  @saved accessor isVerified = false;
  /** Calls through the phone network are made with the user's primary phone. */
  @saved accessor isPrimary = false;

  get isIpPhone(): boolean {
    return this.type === phoneTypes.SIP;
  }

  serialize(): Phone {
    const { sipDetails } = this;
    // Registration details alone make it an IP phone. Any other type is written as regular, so a
    // phone made from a bare number, whose type is empty, goes out as "regular".
    return {
      phone_id: this.id,
      phnum: this.number,
      phone_name: this.label,
      phone_type: this.isIpPhone || sipDetails ? phoneTypes.SIP : phoneTypes.REGULAR,
      receive_calls: this.canReceiveCalls ? 'yes' : 'no',
      verified: this.isVerified ? 'yes' : 'no',
      is_primary: this.isPrimary,
      ...(sipDetails && {
        sip_details: {
          registered: sipDetails.registered,
          registered_since: sipDetails.registeredSince,
          auto_provision: sipDetails.autoProvision,
          address: sipDetails.address,
          useragent: sipDetails.useragent,
          mac: sipDetails.mac,
        },
      }),
    };
  }

  static deserialize(record: Phone): UserPhone {
    const phone = new UserPhone();
    // A record without an id leaves the phone the local one it was created with.
    phone.id = record.phone_id ?? phone.id;
    phone.number = record.phnum ?? '';
    phone.label = record.phone_name ?? '';
    phone.type = record.phone_type ?? '';
    // Only "yes" counts. A record that lacks the field gives false, although a new phone starts
    // with true.
    phone.canReceiveCalls = record.receive_calls === 'yes';
    phone.isVerified = record.verified === 'yes';
    phone.isPrimary = record.is_primary ?? false;
    if (record.sip_details) {
      const { registered, registered_since, auto_provision, address, useragent, mac } = record.sip_details;
      phone.sipDetails = {
        registered,
        registeredSince: registered_since,
        autoProvision: auto_provision,
        address,
        useragent,
        mac,
      };
    }
    return phone;
  }

  /** Stands for a bare number where phones are expected. */
  static deserializeBasicPhone(number: string): UserPhone {
    const phone = new UserPhone();
    // The number doubles as the id, so two phones made from the same text have the same id.
    phone.id = number;
    phone.number = number;
    phone.label = number;
    return phone;
  }
}
