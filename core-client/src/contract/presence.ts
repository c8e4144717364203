import type { Addr, Id } from './values.ts';

export type PresenceType = 'available' | 'away' | 'unavailable';

export type GroupChannel = 'call' | 'chat';

/** A customer-service group whose chats or calls a user takes. */
export interface ActiveGroup {
  /** Local part of the group's `csg_jid`. */
  id: string;
  channel_type?: GroupChannel[] | GroupChannel;
}

/** A customer-service conversation that a user has open without being its agent. */
export interface PreviewedConversation {
  id: Id;
}

/** What a user has chosen for all of their devices. */
export interface GlobalPresence {
  active_csgs: ActiveGroup[];
  preview_csgs: PreviewedConversation[];
  presence: { type: PresenceType };
}

export interface GlobalPresenceUpdate {
  /** The user's own address. */
  to: Addr;
  active_csgs: ActiveGroup[];
  preview_csgs: PreviewedConversation[];
  presence: PresenceType;
}

/** Of one connection; with `kalvora` and `global_status` it tells a change of the user's global presence. */
export interface Presence {
  from: { bare: Addr; full: string };
  type: PresenceType;
  show?: 'away';
  kalvora?: {
    active_csgs?: { csgs: ActiveGroup[] };
    preview_csgs?: { csgs: PreviewedConversation[] };
  };
  global_status?: { type: PresenceType };
  /** The user has another picture from now on, or none. */
  picture_changed?: true;
}

export interface PresenceStatus {
  /** Absent = the whole team. */
  to?: Addr;
  status: PresenceType;
  show?: 'away';
}
