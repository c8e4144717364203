/*
 * Holds the texts of the joining info sheet and the multi-line text that it copies.
 */
import { defineMessage, defineMessages } from 'react-intl';

/**
 * The placeholders of textToCopy must match what JoinInfoModel.copy() passes: the PIN arrives as
 * room, and country code 46 with 8 123 as number +46 8 123.
 */
export const groupJoinInfoMessages = defineMessages({
  title: { id: 'groupJoinInfo.title', defaultMessage: 'Joining info' },
  callNumberLabel: { id: 'groupJoinInfo.callNumberLabel', defaultMessage: 'Call' },
  pinLabel: { id: 'groupJoinInfo.pinLabel', defaultMessage: 'PIN' },
  copy: { id: 'groupJoinInfo.copy', defaultMessage: 'Copy joining info' },
  textToCopy: defineMessage<{ number: string; room: string; address: string }>({
    id: 'groupJoinInfo.textToCopy',
    defaultMessage: `Join conference call by following these instructions:
Access number: {number}
Room: {room}
Access numbers worldwide: {address}`,
  }),
  textCopied: { id: 'groupJoinInfo.textCopied', defaultMessage: 'Joining instructions copied' },
});
