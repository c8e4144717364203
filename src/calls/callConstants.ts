export const CALL_STATES = {
  /** It rings on this device. */
  CALLING_INCOMING: 'CALLING_INCOMING',
  /** Called from here, and not answered yet. */
  CALLING_OUTGOING: 'CALLING_OUTGOING',
  NO_ANSWER: 'NO_ANSWER',
  ACTIVE: 'ACTIVE',
  ON_HOLD: 'ON_HOLD',
  ENDED: 'ENDED',
  ENDED_ERROR: 'ENDED_ERROR',
} as const;
export type CallState = (typeof CALL_STATES)[keyof typeof CALL_STATES];

/** The kinds of the other side. */
export const CALL_RECIPIENT_TYPES = {
  /** Somebody of the team. */
  PERSON: 'PERSON',
  /** A customer. */
  PARTICIPANT: 'PARTICIPANT',
  NUMBER: 'NUMBER',
  CONFERENCE: 'CONFERENCE',
  UNKNOWN: 'UNKNOWN',
} as const;
export type CallRecipientType = (typeof CALL_RECIPIENT_TYPES)[keyof typeof CALL_RECIPIENT_TYPES];

/** How the service has connected a call, in its own words. */
export const CALL_CONNECTION_TYPES = {
  NORMAL: 'normal',
  CALL_THRU: 'call-thru',
  CALLBACK: 'callback',
} as const;
export type CallConnectionType = (typeof CALL_CONNECTION_TYPES)[keyof typeof CALL_CONNECTION_TYPES];

/** How the user makes calls. */
export const CALL_MODES = {
  /** From the app, over the internet. */
  WEBRTC: 'WEBRTC',
  /** Over the mobile network, in one of the two ways below. */
  MOBILE: 'MOBILE',
  /** The phone dials a local number of the service, which connects it. */
  MOBILE_CALL_THRU: 'MOBILE_CALL_THRU',
  /** The service calls the user's phone first, and then the number. */
  MOBILE_CALL_BACK: 'MOBILE_CALL_BACK',
} as const;
export type CallMode = 'WEBRTC' | 'MOBILE';
export type MobileCallMode = 'MOBILE_CALL_THRU' | 'MOBILE_CALL_BACK';
