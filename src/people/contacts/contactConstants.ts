export const CONTACT_STATES = {
  /** The user has not connected the address book, or has taken the permission back. */
  NOT_PERMITTED: 'NOT_PERMITTED',
  NOT_LOADED: 'NOT_LOADED',
  /** The address book is being read. */
  GATHERING: 'GATHERING',
  /** What is new in it is on its way to the service. */
  SYNCING: 'SYNCING',
  GATHERED_AND_SYNCED: 'GATHERED_AND_SYNCED',
  SYNC_ERROR: 'SYNC_ERROR',
} as const;
export type ContactState = (typeof CONTACT_STATES)[keyof typeof CONTACT_STATES];

/** How far a contact, and the batch that it is in, has come on its way to the service. */
export const SYNC_STATES = { NOT_SYNCED: 'NOT_SYNCED', SYNCING: 'SYNCING', SYNCED: 'SYNCED' } as const;
export type SyncState = (typeof SYNC_STATES)[keyof typeof SYNC_STATES];

/** How far an invitation to the user's team has come. */
export const INVITE_STATES = {
  NOT_INVITED: 'NOT_INVITED',
  INVITING: 'INVITING',
  INVITED: 'INVITED',
} as const;
export type InviteState = (typeof INVITE_STATES)[keyof typeof INVITE_STATES];

/** An entry can have a picture, so few are read at a time. */
export const GATHER_BATCH_SIZE = 10;
export const SYNC_BATCH_SIZE = 100;
