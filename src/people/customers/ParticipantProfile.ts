/*
 * Holds a customer's name, company and ways to reach them, derives the name and avatar to show,
 * and converts the details between the service's record and editable models. deserializeDetails
 * and serializeDetails are the two ends, and both pass the profile and address parts on to helpers
 * and entry classes. An edit form gets its copy by feeding the output of one to the other, so a
 * detail that agents can change must be handled in both. Adding an entry replaces the list instead
 * of changing it in place.
 */
import type {
  CustomerEmail,
  CustomerPhone,
  CustomerUpdate,
  Id,
  PostalAddress,
  Profile,
  Social,
} from 'core-client';
import { action } from 'mobx';
import { PHONE_AVATAR_SRC } from '../../app/appConstants';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { readRecords } from '../../app/records/readRecords';
import { FACEBOOK, INSTAGRAM, LINKEDIN, TWITTER } from '../../app/session/socialProviders';
import { saved, savedList, savedModel } from '../../app/state/model';
import { fullNameOf, Member } from '../members/Member';
import { ParticipantAddress } from './ParticipantAddress';
import { ParticipantEmail } from './ParticipantEmail';
import { ParticipantPhone } from './ParticipantPhone';

/** Where a customer's display name was found. */
export const PARTICIPANT_NAME_TYPES = {
  FIRST_NAME: 'FIRST_NAME',
  LAST_NAME: 'LAST_NAME',
  FULL_NAME: 'FULL_NAME',
  PHONE_NUMBER: 'PHONE_NUMBER',
  EMAIL: 'EMAIL',
  ADDRESS_CITY: 'ADDRESS_CITY',
  ADDRESS_COUNTRY: 'ADDRESS_COUNTRY',
  DEFAULT: 'DEFAULT',
} as const;
export type ParticipantNameType = keyof typeof PARTICIPANT_NAME_TYPES;

/** In the order in which screens list them. */
export const SOCIAL_NETWORKS = [FACEBOOK, INSTAGRAM, LINKEDIN, TWITTER] as const;
export type SocialNetwork = (typeof SOCIAL_NETWORKS)[number];
export type SocialUrls = Readonly<Partial<Record<SocialNetwork, string>>>;

/** What agents can change. */
type CustomerDetails = Omit<CustomerUpdate, 'participant_id'>;

/** A profile as it comes: the service may know any part of it. */
interface ReceivedProfile {
  /**
   * Lists may be missing and entries null; deserializeProfileFields leaves out entries without an
   * address or number.
   */
  email?: readonly (Partial<CustomerEmail> | null)[];
  phones?: readonly (Partial<CustomerPhone> | null)[];
  social?: Partial<Social>;
}

/** Who a customer is and how to reach them. */
export abstract class ParticipantProfile extends Member<'PARTICIPANT' | 'LIMITED_PARTICIPANT'> {
  @saved accessor title: string | null = null;
  @saved accessor companyId: Id | null = null;
  @savedList(() => ParticipantEmail) accessor emails: readonly ParticipantEmail[] = [];
  @savedList(() => ParticipantPhone) accessor phones: readonly ParticipantPhone[] = [];
  /** The customer's page in each network; empty texts where there is none. */
  @saved accessor socialUrls: SocialUrls = {};
  /**
   * Starts as an empty address, so participantNameType can read the city before any record has
   * been taken in.
   */
  @savedModel(() => ParticipantAddress) accessor address = new ParticipantAddress();

  /**
   * Goes from the best source to the weakest: names, first phone, first email, city, country, then
   * a default text. Without names or phones, the email 'a@b' and the city Berlin give EMAIL with
   * 'a@b'.
   */
  get participantNameType(): { type: ParticipantNameType; value: string } {
    const { firstName, lastName } = this;
    if (firstName || lastName) {
      const type = firstName ? (lastName ? 'FULL_NAME' : 'FIRST_NAME') : 'LAST_NAME';
      return { type, value: fullNameOf(this) };
    }
    if (this.hasNumber) {
      return { type: 'PHONE_NUMBER', value: this.phones[0]!.number };
    }
    if (this.hasMail) {
      return { type: 'EMAIL', value: this.emails[0]!.email };
    }
    const { city, country } = this.address;
    const address = city || country;
    if (address) {
      return {
        type: city ? 'ADDRESS_CITY' : 'ADDRESS_COUNTRY',
        value: intl.formatMessage(commonMessages.participantAddressDefaultName, { address }),
      };
    }
    return { type: 'DEFAULT', value: intl.formatMessage(commonMessages.participantDefaultName) };
  }

  override get name(): string {
    return this.participantNameType.value;
  }

  get isPhoneType(): boolean {
    return this.participantNameType.type === PARTICIPANT_NAME_TYPES.PHONE_NUMBER;
  }

  /**
   * A customer who is named by a phone number gets the phone picture. For others this is the jid,
   * the same id that Participant.deserialize passes to makeAvatar.
   */
  override get avatar(): string | null {
    return this.isPhoneType ? PHONE_AVATAR_SRC : this.jid;
  }

  get hasMail(): boolean {
    return Boolean(this.emails[0]?.email);
  }

  /**
   * Looks at the first entry alone. Loaded lists have no empty entries, but in a form whose phones
   * are '' and '2' this is false.
   */
  get hasNumber(): boolean {
    return Boolean(this.phones[0]?.number);
  }

  /** Adds an address that isn't there yet, or an empty entry to type one in. */
  addEmail(email: string): void {
    // The comparison is exact: with 'a@b' in the list, 'a@b' is ignored but 'A@b' is added.
    if (!email || !this.emails.some((entry) => entry.email === email)) {
      this.emails = [...this.emails, ParticipantEmail.deserialize({ email_address: email })];
    }
  }

  addPhone(number: string): void {
    this.phones = [...this.phones, ParticipantPhone.deserialize({ number })];
  }

  deserializeAddressFields(record: Partial<PostalAddress> | null | undefined): void {
    this.address = ParticipantAddress.deserialize(record);
  }

  @action deserializeProfileFields({ email, phones, social }: ReceivedProfile): void {
    this.emails = readRecords(email, (entry) =>
      entry.email_address ? ParticipantEmail.deserialize(entry) : null,
    );
    this.phones = readRecords(phones, (phone) => (phone.number ? ParticipantPhone.deserialize(phone) : null));
    // Each network gets a key: facebook is read from facebook_url and becomes an empty text if
    // that is missing.
    this.socialUrls = Object.fromEntries(
      SOCIAL_NETWORKS.map((network) => [network, social?.[`${network}_url`] ?? '']),
    );
  }

  /**
   * Replaces all details: a part the record lacks is cleared, not kept, so { first_name: 'Ann' }
   * alone also empties the emails and the company. The title is not among the details and stays.
   * As this is one action, MobX reactions run only when all the fields are set.
   */
  @action deserializeDetails(record: Partial<CustomerDetails>): void {
    this.firstName = record.first_name ?? null;
    this.lastName = record.last_name ?? null;
    this.companyId = record.participantcompany_id ?? null;
    this.deserializeProfileFields(record.profile ?? {});
    this.deserializeAddressFields(record.address);
  }

  /**
   * Null becomes an empty text, so a missing company comes back from a round trip as '' and not
   * null. Test companyId for being truthy, as loadCompanyIfNeeded does.
   */
  serializeDetails(): CustomerDetails {
    return {
      participantcompany_id: this.companyId ?? '',
      first_name: this.firstName ?? '',
      last_name: this.lastName ?? '',
      profile: this.serializeProfileFields(this),
      address: this.address.serialize(),
    };
  }

  /** Leaves out the empty entries of a form. */
  serializeProfileFields({ emails, phones, socialUrls }: ParticipantProfile): Profile {
    // flatMap drops a phone without a number: its serialize yields null, which is turned into an
    // empty list.
    return {
      email: emails.filter(({ email }) => email).map((entry) => entry.serialize()),
      phones: phones.flatMap((phone) => phone.serialize() ?? []),
      social: {
        facebook_url: socialUrls.facebook ?? '',
        twitter_url: socialUrls.twitter ?? '',
        instagram_url: socialUrls.instagram ?? '',
        linkedin_url: socialUrls.linkedin ?? '',
      },
    };
  }
}
