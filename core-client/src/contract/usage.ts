/*
 * Describes usage records in two directions. The app posts navigation and rating events, both
 * built on `DeviceRecord`; events of customers are only read, by participant id, and have a shape
 * of their own.
 */
import type { Id, OrOther } from './values.ts';

/**
 * The time stamp has no dashes in its date but colons in its time, so the output of
 * `toISOString()` doesn't fit unchanged.
 */
export interface DeviceRecord {
  'app-version': string;
  'os-name': string;
  'os-version': string;
  'device-id': string;
  'device-type': string;
  'device-model': string;
  'screen-width': number;
  'screen-height': number;
  /** 20200131T10:20:30Z */
  'time-stamp': string;
  'ip-address'?: string;
  'device-make'?: string;
}

export interface NavigationEvent extends DeviceRecord {
  activity?: 'login' | 'signup';
  'login-method'?: 'credentials' | 'facebook' | 'google' | 'linked-in' | 'apple';
  'login-method-id'?: string;
  'fail-reason'?: string;
}

/**
 * At least one of `action` and `feedback` has to be present.
 */
export type AppRatingEvent = DeviceRecord & { 'event-type': 'app-rating' } & (
    | { action: 'yes' | 'no' | 'cancel' }
    | { feedback: string }
  );

/**
 * `Partial` makes each detail optional, so a reader must expect gaps even once the type is known.
 */
type CustomerEventOf<Type extends string, Details> = {
  'event-type': Type;
  /** YYYYMMDDTHH:mmZ */
  'time-stamp': string;
  'event-details': Partial<Details>;
};

/**
 * `event-type` tells the variants apart: after a check for "chat", `event-details` offers the chat
 * keys alone.
 */
export type CustomerEvent =
  | CustomerEventOf<'web', { 'web-type': OrOther<'navigation'>; 'web-parameter': string }>
  | CustomerEventOf<
      'chat',
      {
        'chat-event-type':
          | 'chat-started'
          | 'chat-ended'
          | 'chat-feedback'
          | 'chat-transcript-requested'
          | 'notification';
        'chat-initial-message': string;
        'chat-conversation-id': Id;
        'chat-feedback-score': string;
        'chat-feedback-content': string;
        'chat-transcript-email': string;
        'chat-notification-type': 'email' | 'sms';
        'chat-notification-value': string;
      }
    >
  | CustomerEventOf<
      'voice',
      { 'voice-event-type': string; 'voice-call-initiator': string; 'voice-feedback-content': string }
    >;

export interface EventsService {
  postNavigationEvent(event: NavigationEvent): Promise<void>;
  postIngestionEvent(event: AppRatingEvent): Promise<void>;
  /**
   * `_id` stands beside the event because `CustomerEvent` carries none itself.
   */
  getParticipantEvents(query: { 'participant-id': Id }): Promise<{ _id: Id; _source: CustomerEvent }[]>;
}
