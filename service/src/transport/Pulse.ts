import type { WebSocket } from 'ws';

/** Tells what has come through on a link, and ends one on which nothing comes through any more. */
export class Pulse {
  private readonly client: WebSocket;
  private readonly receipts = new Map<number, () => void>();
  private lastReceipt = 0;
  private unanswered = 0;

  /** `patience`: after so many seconds of silence nobody is taken to listen. */
  constructor(client: WebSocket, patience: number) {
    this.client = client;
    client.on('pong', (data) => this.onAnswer(Number(data)));
    // Twice in that time, since the answer to the last one may be waiting here while the machine was busy.
    const timer = setInterval(() => this.check(), patience * 500);
    client.on('close', () => clearInterval(timer));
  }

  /** `onArrived`: all that was sent until now has reached the other side. */
  confirm(onArrived: () => void): void {
    this.receipts.set(++this.lastReceipt, onArrived);
    this.ping();
  }

  private ping(): void {
    this.client.ping(String(this.lastReceipt));
  }

  /** Of several pings only the last one may be answered. */
  private onAnswer(receipt: number): void {
    this.unanswered = 0;
    for (const [number, onArrived] of this.receipts) {
      if (number > receipt) {
        return;
      }
      this.receipts.delete(number);
      onArrived();
    }
  }

  private check(): void {
    if (this.unanswered++ < 2) {
      this.ping();
    } else {
      this.client.terminate();
    }
  }
}
