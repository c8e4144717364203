/** To whom a call can go. */
export interface TransferTarget {
  /** A member's address, a group's or contact's id, or a number: what the service takes. */
  destination: string;
  /** What to call it. */
  name: string;
}

/** What each tab of the transfer screen is given. */
export interface TargetTabProps {
  /** Told of every choice, and with nothing when what was chosen is no longer there. */
  selectionChanged: (target?: TransferTarget) => void;
}

export const numberTarget = (number: string): TransferTarget => ({ destination: number, name: number });
