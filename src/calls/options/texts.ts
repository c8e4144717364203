/*
 * Defines the texts of the call option dialogs for react-intl, one set for calls in general and
 * one for group calls. Components and models pass an entry to `formatMessage`, which looks up the
 * translation by `id` and falls back to `defaultMessage`. An `id` must therefore match the
 * translations, and changing one loses them.
 */
import { defineMessage, defineMessages } from 'react-intl';

/**
 * Messages with a placeholder go through `defineMessage` with a type argument that names the
 * values to supply, such as `price`. Placeholder, type and caller have to be changed together. The
 * text of `differentSimCountryBody` is a template literal, so its line break is part of the
 * message, and indenting the second line would add spaces to it.
 */
export const callOptionsMessages = defineMessages({
  mainTitle: defineMessage<{ name: string }>({ id: 'callOptions.mainTitle', defaultMessage: 'Call {name}' }),
  moreCallOptions: { id: 'callOptions.moreCallOptions', defaultMessage: 'More call options' },
  freeCallTitle: { id: 'callOptions.freeCallTitle', defaultMessage: 'Call' },
  freeCallBody: { id: 'callOptions.freeCallBody', defaultMessage: 'Free Internet call' },
  mobileTitle: defineMessage<{ callType: string }>({
    id: 'callOptions.mobileTitle',
    defaultMessage: '{callType} call',
  }),
  mobileSubtitle: { id: 'callOptions.mobileSubtitle', defaultMessage: 'for reliable connection' },
  internetTitle: { id: 'callOptions.internetTitle', defaultMessage: 'Internet call' },
  internetPrice: defineMessage<{ price: string }>({
    id: 'callOptions.internetPrice',
    defaultMessage: 'Internet call + local call {price}',
  }),
  callThruPrice: defineMessage<{ price: string }>({
    id: 'callOptions.callThruPrice',
    defaultMessage: 'Local call + {price}',
  }),
  noContactPerson: {
    id: 'callOptions.noContactPerson',
    defaultMessage: 'No available contacts with this person.',
  },
  noContactNumber: {
    id: 'callOptions.noContactNumber',
    defaultMessage: 'No available contacts with this number.',
  },
  differentSimCountryBody: {
    id: 'callOptions.differentSimCountryBody',
    defaultMessage: `It seems as if you are in a different country than the home-country of your SIM card.
To avoid high call charges from your mobile provider, only use call thru/call back when you have a local SIM-card.`,
  },
  differentCallBody: {
    id: 'callOptions.differentCallBody',
    defaultMessage: 'Your current call will be put on hold, do you still want to make a new call?',
  },
  differentCallBodyWithoutHoldSupport: {
    id: 'callOptions.differentCallBodyWithoutHoldSupport',
    defaultMessage: 'Your current call will end, do you still want to make a new call?',
  },
  callingYourMobile: { id: 'callOptions.callingYourMobile', defaultMessage: 'Calling your mobile' },
});

/**
 * `optionCallMyMobile` serves twice: as the option and as the sheet's title once the numbers are
 * listed. `calling` is the notification shown after the service was asked to ring the user's
 * phone.
 */
export const groupCallOptionsMessages = defineMessages({
  title: { id: 'groupCallOptions.title', defaultMessage: 'Group call options' },
  optionJoin: { id: 'groupCallOptions.optionJoin', defaultMessage: 'Join' },
  optionCallEveryone: { id: 'groupCallOptions.optionCallEveryone', defaultMessage: 'Call everyone' },
  optionCallMyMobile: { id: 'groupCallOptions.optionCallMyMobile', defaultMessage: 'Call my mobile' },
  calling: { id: 'groupCallOptions.calling', defaultMessage: 'Calling...' },
});
