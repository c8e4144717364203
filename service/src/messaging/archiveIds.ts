import type { ArchiveId } from 'core-client';

const unitsInMillisecond = 256_000n;
const digits = 12;

/** Creates ids that always increase, even if the clock is set back. */
export class ArchiveIds {
  private last: bigint;

  constructor(last: ArchiveId | undefined) {
    this.last = last ? numberOf(last) : 0n;
  }

  next(time: number): ArchiveId {
    const due = BigInt(time) * unitsInMillisecond;
    this.last = due > this.last ? due : this.last + 1n;
    return this.last.toString(32).padStart(digits, '0');
  }

  /** Call it after the archive was emptied. */
  restart(): void {
    this.last = 0n;
  }
}

function numberOf(id: ArchiveId): bigint {
  return Array.from(id).reduce((value, digit) => value * 32n + BigInt(Number.parseInt(digit, 32)), 0n);
}

export function timeOf(id: ArchiveId): Date {
  return new Date(Number(numberOf(id) / unitsInMillisecond));
}
