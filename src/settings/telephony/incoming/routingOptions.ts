/*
 * Lists the targets and ring times that the incoming calls settings offer, and tells which action
 * belongs to a target and whether it needs an id. The option functions take `intl` when they are
 * called, so the labels are in the language of that moment.
 */
import type { CallSettings } from 'core-client';
import type { IntlShape } from 'react-intl';
import { incomingCallsMessages, targetMessages } from './texts';

export const CALLS_AS_WEB_CALLS_ON = 'all_internet';
export const CALLS_AS_WEB_CALLS_OFF = 'internet_internet';

/** Where calls can go. */
type Target = keyof typeof targetMessages;

/**
 * The order here is the order in the picker.
 */
const FIRST_TARGETS: readonly Target[] = [
  'myphones',
  'allphones',
  'sipphones',
  'phone',
  'voicemail',
  'user',
  'phnum',
  'voiceapp',
  'sip',
];
/** These say all; of the others it has to be chosen, too, which phone, person or number. */
const ACTIONS_WITHOUT_NECESSARY_ID: readonly string[] = [
  'myphones',
  'allphones',
  'sipphones',
  'voicemail',
  'disconnect',
];
const ACTIONS_WITH_FORWARD_TYPE: readonly string[] = ['voicemail', 'user', 'phnum', 'voiceapp', 'sip'];
/**
 * Strings, because the selected ring time is compared with `===` against these values.
 */
const RING_TIMES = ['3', '4', '5', '6', '7', '8', '9', '10', '12', '15', '18', '20', '25', '30'];

export function needsId(target: string): boolean {
  // A target that is not listed counts as needing an id, so a new one that stands alone must be
  // added to the list.
  return !ACTIONS_WITHOUT_NECESSARY_ID.includes(target);
}

/** What the service does with a call that goes there. */
export function actionFor(target: string): CallSettings['incoming']['second_action']['action'] {
  if (target === 'disconnect') {
    return target;
  }
  // `voicemail` gives `forward` and `phone` gives `ring`, as does any target that is not in the
  // list.
  return ACTIONS_WITH_FORWARD_TYPE.includes(target) ? 'forward' : 'ring';
}

export function FORWARD_CALLS_TO_FIRST({ formatMessage }: IntlShape) {
  return FIRST_TARGETS.map((value) => ({ label: formatMessage(targetMessages[value]), value }));
}

/**
 * The nine first targets, with `disconnect` added as the tenth and last.
 */
export function FORWARD_CALLS_TO_THEN_OPTIONS(intl: IntlShape) {
  const value: Target = 'disconnect';
  return [...FORWARD_CALLS_TO_FIRST(intl), { label: intl.formatMessage(targetMessages[value]), value }];
}

export function RING_FOR_OPTIONS({ formatMessage }: IntlShape) {
  return RING_TIMES.map((value) => ({
    label: formatMessage(incomingCallsMessages.ringForXSeconds, { value }),
    value,
  }));
}
