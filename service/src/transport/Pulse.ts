import type { WebSocket } from 'ws';

/** Confirms what a client has received, and closes the link after a timeout. */
export class Pulse {
  private readonly client: WebSocket;
  private readonly receipts = new Map<number, () => void>();
  private lastReceipt = 0;
  private unanswered = 0;

  /** `patience`: the timeout in seconds. */
  constructor(client: WebSocket, patience: number) {
    this.client = client;
    client.on('pong', (data) => this.onAnswer(Number(data)));
    // Pings twice in that time, since an answer may have to wait while this machine is busy.
    const timer = setInterval(() => this.check(), patience * 500);
    client.on('close', () => clearInterval(timer));
  }

  /** `onArrived`: the client has received everything that was sent before. */
  confirm(onArrived: () => void): void {
    this.receipts.set(++this.lastReceipt, onArrived);
    this.ping();
  }

  private ping(): void {
    this.client.ping(String(this.lastReceipt));
  }

  /** After several pings a client may only answer the last one. */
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
