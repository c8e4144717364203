/*
 * Builds a customer from a short record, which has no id of its own to offer, so the chat address
 * serves as the id and as the key of the picture as well.
 */
import type { ShortPerson } from 'core-client';
import { Participant } from '../customers/Participant';
import { MEMBER_TYPES } from './memberTypes';
import { showShortAvatar } from './showShortAvatar';

/** A customer whose full record can't be had. The cast is the one of `LimitedUser`. */
export class LimitedParticipant extends (Participant as new () => Participant) {
  constructor() {
    super();
    this.type = MEMBER_TYPES.LIMITED_PARTICIPANT;
  }

  override get avatar(): string | null {
    return this.jid;
  }

  static deserialize(record: ShortPerson): LimitedParticipant {
    const participant = new LimitedParticipant();
    participant.id = record.jid ?? null;
    participant.jid = record.jid ?? null;
    participant.firstName = record.first_name ?? null;
    participant.lastName = record.last_name ?? null;
    // The short record lists plain strings, while the profile reader takes objects, so each entry
    // is wrapped. A missing list stays undefined.
    participant.deserializeProfileFields({
      email: record.emails?.map((email_address) => ({ email_address })),
      phones: record.phones?.map((number) => ({ number })),
    });
    participant.deserializeAddressFields({ city: record.city });
    showShortAvatar(record);
    return participant;
  }
}
