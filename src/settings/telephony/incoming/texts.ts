/*
 * Holds the texts for the incoming calls settings: the names of the targets, the hints shown while
 * an id is missing, and the screen's own headings and labels. The keys of the first two groups are
 * more than names, since code looks texts up by the target's value.
 */
import { defineMessage, defineMessages } from 'react-intl';

/**
 * The keys are the values stored as `to`, except `disconnect`, which is saved as an action with an
 * empty `to`. The type `Target` is derived from them, so removing or renaming one makes the target
 * lists fail to compile. A new key is not offered in a picker until it is added to a list as well.
 */
export const targetMessages = defineMessages({
  myphones: { id: 'settings.calls.incoming.ringAllPhones', defaultMessage: 'Ring all phones' },
  allphones: {
    id: 'settings.calls.incoming.ringAllPhones.ringAllPhonesEvenDisabled',
    defaultMessage: 'Ring all phones (even disabled)',
  },
  sipphones: { id: 'settings.calls.incoming.ringMyIpPhones', defaultMessage: 'Ring my IP phones' },
  phone: { id: 'settings.calls.incoming.ringAPhone', defaultMessage: 'Ring a phone' },
  voicemail: { id: 'settings.calls.incoming.toVoicemail', defaultMessage: 'Forward calls to voicemail' },
  user: { id: 'settings.calls.incoming.toUser', defaultMessage: 'Forward calls to a user' },
  phnum: { id: 'settings.calls.incoming.toPhoneNumber', defaultMessage: 'Forward calls to a phone number' },
  voiceapp: { id: 'settings.calls.incoming.toVoiceapp', defaultMessage: 'Forward calls to a voice app' },
  sip: { id: 'settings.calls.incoming.toSip', defaultMessage: 'Forward calls to SIP address' },
  disconnect: { id: 'settings.calls.incoming.disconnect', defaultMessage: 'Disconnect' },
});

/**
 * Has a key for each of the five targets that need an id. The first three are hints on a row that
 * opens a picker, and `phnum` and `sip` are placeholders in a text field.
 */
export const placeholderMessages = defineMessages({
  phone: {
    id: 'settings.calls.incoming.selectPhoneNumberPlaceholder',
    defaultMessage: 'Select phone number',
  },
  user: { id: 'settings.calls.incoming.selectUserPlaceholder', defaultMessage: 'Select user' },
  voiceapp: { id: 'settings.calls.incoming.selectVoiceappPlaceholder', defaultMessage: 'Select voiceapp' },
  phnum: { id: 'settings.calls.incoming.phoneNumberPlaceholder', defaultMessage: 'Phone number' },
  sip: { id: 'settings.calls.incoming.sipPhonePlaceholder', defaultMessage: 'SIP address' },
});

/**
 * `ringForXSeconds` is typed to require `value` as a string: with `12` it reads "Ring for 12
 * seconds". A translation has to keep the `{value}` placeholder, or the options in the ring time
 * picker all look alike.
 */
export const incomingCallsMessages = defineMessages({
  title: { id: 'settings.calls.incoming.title', defaultMessage: 'Incoming calls' },
  connectAsWebCallSwitch: {
    id: 'settings.calls.incoming.connectAsWebCallSwitch',
    defaultMessage: 'Connect calls as web calls',
  },
  connectAsWebCallSwitchDescription: {
    id: 'settings.calls.incoming.connectAsWebCallSwitchDescription',
    defaultMessage:
      'When someone calls, attempt to connect the call as a Kalvora web call first. If the call is unable to connect or you do not pick up, then the call will forward based on the settings below. Calls from other Kalvora users always try web calls first.',
  },
  forwardCallsToHeader: {
    id: 'settings.calls.incoming.forwardCallsToHeader',
    defaultMessage: 'Forward calls to',
  },
  ifNoAnswer: { id: 'settings.calls.incoming.ifNoAnswer', defaultMessage: 'If no answer' },
  ringForXSeconds: defineMessage<{ value: string }>({
    id: 'settings.calls.incoming.ringForXSeconds',
    defaultMessage: 'Ring for {value} seconds',
  }),
});
