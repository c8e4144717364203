/** Whether the service has taken an own message. */
export const AckStatus = {
  /** Handed over; the answer is awaited. */
  SENT: 'SENT',
  ACKNOWLEDGED: 'ACKNOWLEDGED',
  /** No answer came; the user may send it again. */
  ACKNOWLEDGE_TIME_OUT: 'ACKNOWLEDGE_TIME_OUT',
  RESEND: 'RESEND',
  SERVER_ASKED: 'SERVER_ASKED',
} as const;
export type AckStatus = (typeof AckStatus)[keyof typeof AckStatus];

export const ACK_MAX_RESPONSE_TIME_TIMEOUT = 10_000;
