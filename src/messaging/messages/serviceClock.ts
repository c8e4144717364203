/**
 * How far the service's clock is ahead of the phone's, which may be wrong. Fallback: the phone's is right, as nearly all
 * are, until a message has come live.
 */
let lead = 0;

export const serviceClock = {
  now: (): number => Date.now() + lead,
  /** `time`: at which the service has taken a message that comes at this moment. */
  set(time: number): void {
    lead = time - Date.now();
  },
};
