/** Where a call can be transferred. */
export interface TransferTarget {
  /** A member's address, a group's or contact's id, or a number: what the service takes. */
  destination: string;
  /** What to call it. */
  name: string;
}

/** What each tab of the transfer screen is given. */
export interface TargetTabProps {
  /** Called with each choice, and without one when the chosen target disappears. */
  selectionChanged: (target?: TransferTarget) => void;
}

export const numberTarget = (number: string): TransferTarget => ({ destination: number, name: number });
