/** Ids are text in every record, also where they look like numbers: they are compared exactly across records. */
export type Id = string;

/** A bare chat address as text: local part "@" domain. */
export type Addr = string;

/** Microseconds since 1970 × 256, and a counter: a number in base 32 (0-9, a-v), always as text of one length. */
export type ArchiveId = string;

/** Known values of a text that may also hold others. */
export type OrOther<Known extends string> = Known | (string & {});

/**
 * A parsed chat address. The address of somebody speaking in a room or in a customer-service
 * conversation is the conversation's address, with the speaker's bare address as `resource`.
 */
export interface Address {
  local: string;
  domain: string;
  resource: string;
  bare: Addr;
  full: string;
  unescapedLocal: string;
  unescapedBare: string;
  unescapedFull: string;
  prepped: boolean;
}

export type Channel = 'chat' | 'sms' | 'fb' | 'twitter' | 'email' | 'voice' | 'call';

export type Affiliation = 'owner' | 'member' | 'none';

export type Provider = 'facebook' | 'google' | 'linkedin' | 'apple';

/** Label ids joined by ",", or empty. */
export type LabelIds = string;

/** Picture addresses by "WIDTHxHEIGHT" or "original". */
export type Resolutions = Record<string, string>;

/** What every operation fails with. */
export interface Failure {
  message: string;
  detail?: string;
  code?: number | string;
}

export interface NotificationSettings {
  push_notifications: boolean;
}
