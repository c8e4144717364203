import { LINK_LOST } from 'core-client/failure';
import type { DialogButton } from '../../platform/dialogs/dialogs';
import { buildSettings } from '../buildSettings';
import { commonMessages } from '../language/commonMessages';
import { intl } from '../language/intl';
import { deferredAlert } from './deferredAlert';

/** What the service and its client say when they have nothing to say. */
const EMPTY_DETAIL = 'unknown error';
const TIMEOUT_MESSAGE = 'Promise timed out.';
const EMPTY_MESSAGES = ['', 'UNDEFINED ERROR MESSAGE', TIMEOUT_MESSAGE];

/** What JavaScript itself, and the phone's modules, say is for developers. */
const LANGUAGE_ERROR = /^(Range|Reference|Syntax|Type)Error$/;
const MODULE_FAILURE = /^(Call to function|Calling the) '/;

export interface CustomErrorFields {
  /** What the user reads of it, in their own language. */
  detail?: string;
  /** The work was superseded, so nobody needs to hear of it. */
  cancelled?: boolean;
  /** An SMS had nobody to go to. */
  recipientNumberMissing?: boolean;
  /** What has gone wrong after the message was sent. */
  error?: unknown;
  messageId?: string;
}

export interface ApiFailure {
  error?: unknown;
  title?: string;
  /** Shown when the error has nothing to say, unless it is that no answer has come. */
  message?: string;
  /** The caller deals with the failure, so nothing is shown. */
  errorHandled?: boolean;
  /** What the user can do about it. */
  buttons?: DialogButton[];
}

/** Shows a failure unless the caller deals with it. True: the work was only cancelled, so the caller drops it. */
export function handleApiError({
  error,
  title,
  message,
  errorHandled = false,
  buttons,
}: ApiFailure): boolean {
  if (buildSettings.IS_DEV && errorHandled) {
    console.log('Handled failure:', error);
  }
  if (fieldOf(error, 'cancelled')) {
    return true;
  }
  if (!errorHandled) {
    // What the caller says of a refusal isn't true when nobody has answered.
    const fallback = isUnanswered(error) ? undefined : message;
    deferredAlert(
      title || intl.formatMessage(commonMessages.errorTitle),
      getApiErrorMessage(error, fallback) || intl.formatMessage(commonMessages.errorMessageApi),
      ...(buttons ? [buttons] : []),
    );
  }
  return false;
}

/** The text to show for a failure. */
export function getApiErrorMessage(error: unknown, fallback?: string): string | undefined {
  if (typeof error === 'string') {
    return error;
  }
  const detail = fieldOf(error, 'detail');
  if (typeof detail === 'string') {
    return detail === EMPTY_DETAIL ? fallback : detail;
  }
  const message = fieldOf(error, 'message');
  const isForUsers =
    typeof message === 'string' &&
    !EMPTY_MESSAGES.includes(message) &&
    !MODULE_FAILURE.test(message) &&
    !LANGUAGE_ERROR.test(String(fieldOf(error, 'name')));
  return isForUsers ? message : fallback;
}

/** The failure's own words, also those that are never shown: for reports. */
export function getRealApiErrorMessage(error: unknown): string | undefined {
  return (fieldOf(error, 'detail') || fieldOf(error, 'message')) as string | undefined;
}

/** The service has answered that it doesn't take what it was asked, now or later. */
export function isRefusal(error: unknown): boolean {
  const code = fieldOf(error, 'code');
  return typeof code === 'number' && code < 500;
}

/** No answer has come, or only that the service is in trouble: what the user has entered may be right. */
export function isUnanswered(error: unknown): boolean {
  const code = fieldOf(error, 'code');
  return (
    code === LINK_LOST ||
    (typeof code === 'number' && code >= 500) ||
    fieldOf(error, 'message') === TIMEOUT_MESSAGE
  );
}

export function createCustomError<Fields extends CustomErrorFields>(fields: Fields): Error & Fields {
  return Object.assign(new Error(), fields);
}

function fieldOf(error: unknown, name: string): unknown {
  return typeof error === 'object' && error !== null ? (error as Record<string, unknown>)[name] : undefined;
}
