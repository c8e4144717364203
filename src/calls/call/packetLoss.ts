import type { StatsReport } from 'core-client';

/** Counts since the beginning of the call. */
export interface PacketCounts {
  sent: number;
  lost: number;
}

/** Of the packets that were sent within the window. */
const BEARABLE_LOSS = 0.03;

/** Browsers and phones report in two ways. */
export function countPackets(reports: readonly StatsReport[]): PacketCounts {
  const older = reports.find((report) => report.type === 'ssrc' && report.id.endsWith('send'));
  if (older?.type === 'ssrc') {
    const countOf = (name: string) => Number(older.values.find((value) => name in value)?.[name] ?? 0);
    return { sent: countOf('packetsSent'), lost: countOf('packetsLost') };
  }
  const counts = { sent: 0, lost: 0 };
  for (const report of reports) {
    if (/^(out|in)bound-?rtp$/.test(report.type) && report.type !== 'ssrc') {
      counts.sent += report.packetsSent ?? 0;
      counts.lost += report.packetsLost ?? 0;
    }
  }
  return counts;
}

/** Whether too many packets were lost between the first and the last of the counts. */
export function isLossHigh(sent: readonly number[], lost: readonly number[]): boolean {
  const sentChange = sent.at(-1)! - sent[0]!;
  const lostChange = lost.at(-1)! - lost[0]!;
  return sentChange !== 0 && Math.abs(lostChange / sentChange) > BEARABLE_LOSS;
}
