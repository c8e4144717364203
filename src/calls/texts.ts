/*
 * Holds a text for transferring a call, ready for translation.
 */
import { defineMessages } from 'react-intl';

export const callTransferMessages = defineMessages({
  completeNumberToTransfer: {
    id: 'callTransfer.completeNumberToTransfer',
    defaultMessage: 'Complete number to transfer',
  },
});
