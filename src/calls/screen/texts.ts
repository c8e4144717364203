import { defineMessage, defineMessages } from 'react-intl';

/** Of the call screen, and of the bar that leads back to it. */
export const callMessages = defineMessages({
  callOut: { id: 'call.callOut', defaultMessage: 'Calling..' },
  callOutAndRing: { id: 'call.callOutAndRing', defaultMessage: 'Ringing...' },
  callInc: { id: 'call.callInc', defaultMessage: 'is calling you' },
  callEnded: { id: 'call.callEnded', defaultMessage: 'Call ended' },
  callEndErrorReason: {
    id: 'call.callEndedError',
    defaultMessage: 'The call ended because of an error.',
  },
  callNoAnswer: { id: 'call.callNoAnswer', defaultMessage: 'No answer' },
  callTopBarActive: defineMessage<{ time: string }>({
    id: 'call.callTopBarActive',
    defaultMessage: 'Touch to return to call {time}',
  }),
  callTopBarMultipleActive: defineMessage<{ callsNumber: number }>({
    id: 'call.callTopBarMultipleActive',
    defaultMessage:
      '{callsNumber, plural, one {# active call - tap to view} other {# active calls - tap to view}}',
  }),
  callTopBarPoorConnection: {
    id: 'call.callTopBarPoorConnection',
    defaultMessage: 'Internet connection is poor',
  },
  optionTransfer: { id: 'call.optionTransfer', defaultMessage: 'Transfer' },
  optionTransferNewInc: { id: 'call.optionTransferNewInc', defaultMessage: 'Transfer call' },
  optionSendToVoicemail: { id: 'call.optionSendToVoicemail', defaultMessage: 'Send to voicemail' },
  optionHoldCallAndAnswer: { id: 'call.optionHoldCallAndAnswer', defaultMessage: 'Hold call and answer' },
  optionEndCallAndAnswer: { id: 'call.optionEndCallAndAnswer', defaultMessage: 'End call and answer' },
  optionHold: { id: 'call.optionHold', defaultMessage: 'Hold' },
  optionSpeaker: { id: 'call.optionSpeaker', defaultMessage: 'Speaker' },
  optionVideo: { id: 'call.optionVideo', defaultMessage: 'Video' },
  optionRecord: { id: 'call.optionRecord', defaultMessage: 'Record' },
  optionMute: { id: 'call.optionMute', defaultMessage: 'Mute' },
  optionJoinInfo: { id: 'call.optionJoinInfo', defaultMessage: 'Join info' },
  optionAddPerson: { id: 'call.optionAddPerson', defaultMessage: 'add person' },
  callsOnHold: defineMessage<{ callsOnHoldNumber: number }>({
    id: 'call.callsOnHold',
    defaultMessage: '{callsOnHoldNumber, plural, one {# call on hold} other {# calls on hold}}',
  }),
});

/** What the buttons without a text do, for those who can't see them. */
export const callButtonNames = defineMessages({
  answer: { id: 'notifications.new.conversation.suggested.optionCallAnswer', defaultMessage: 'Answer' },
  decline: { id: 'notifications.new.conversation.suggested.optionCallDecline', defaultMessage: 'Decline' },
  end: { id: 'call.button.end', defaultMessage: 'End call' },
  minimize: { id: 'call.button.minimize', defaultMessage: 'Minimize' },
});
