import type { Addr, Id } from './values.ts';

export interface Social {
  facebook_url: string;
  twitter_url: string;
  instagram_url: string;
  linkedin_url: string;
}

export interface CustomerEmail {
  email_address: string;
  label: string;
  verified?: boolean;
}

export interface CustomerPhone {
  number: string;
  label: string;
  verified?: boolean;
}

export interface Profile {
  email: CustomerEmail[];
  /** A phone without a number is sent as null. */
  phones: (CustomerPhone | null)[];
  social: Social;
}

export interface PostalAddress {
  address_line_1: string;
  address_line_2: string;
  city: string;
  /** The country's name. */
  country: string;
  pincode: string;
}

/** The local part of a customer's address is its `participant_id`. */
export interface Customer {
  participant_id: Id;
  participant_jid: Addr;
  first_name: string;
  last_name: string;
  title: string;
  participantcompany_id: Id;
  profile?: Profile;
  address?: PostalAddress;
}

export interface CustomerUpdate {
  participant_id: Id;
  participantcompany_id: Id;
  first_name: string;
  last_name: string;
  profile: Profile;
  address: PostalAddress;
}

export interface Company {
  participantcompany_id: Id;
  company?: { company_name: string; website: string; social?: Social };
  address?: { city: string; country: string };
}

type Unsure<Known> = { [Name in keyof Known]: Known[Name] | null };

/** Without `participantcompany_id` a new company is made. */
export interface CompanyUpdate {
  participantcompany_id?: Id;
  account_id: Id;
  company: Unsure<{ company_name: string; website: string }> & { social: Unsure<Social> };
  address: Unsure<{ city: string; country: string }>;
}

/** A customer-service group. */
export interface Group {
  csg_id: Id;
  csg_jid: Addr;
  team_id: Id;
  team_jid: Addr;
  account_id: Id;
  name: string;
  member_list: { user_jid: Addr; user_id: Id }[];
  /** True for the one group that stands for the whole team. */
  default: boolean;
}

export interface CsgService {
  getTeamCsgs(teamId: Id): Promise<Group[]>;
  getParticipantDetails(participantId: Id): Promise<Customer>;
  /** Fails for an address that is no customer's. */
  getParticipantDetailsByJid(address: Addr): Promise<Customer>;
  saveParticipantDetails(customer: CustomerUpdate): Promise<void>;
  getParticipantCompany(companyId: Id): Promise<Company>;
  getParticipantCompanies(): Promise<Company[]>;
  saveParticipantCompany(company: CompanyUpdate): Promise<Company>;
  deleteParticipantCompany(companyId: Id): Promise<void>;
}
