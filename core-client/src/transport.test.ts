/*
 * Checks the web socket transport with a fake socket that ignores `close` until it has opened. The
 * test closes the link at once, so the transport has to close the socket again from `onopen`.
 */
import { transportFor } from './transport.ts';

/** Like Android's, it opens even if it was closed before. */
class PhoneSocket {
  static opened = 0;
  onopen?: () => void;
  onclose?: () => void;
  private isOpen = false;

  constructor() {
    setTimeout(() => {
      this.isOpen = true;
      PhoneSocket.opened++;
      this.onopen?.();
    });
  }

  close(): void {
    if (this.isOpen) {
      this.isOpen = false;
      PhoneSocket.opened--;
      this.onclose?.();
    }
  }
}

test('race: a link that is closed while it opens doesn’t stay open', async () => {
  jest.spyOn(globalThis, 'WebSocket', 'get').mockReturnValue(PhoneSocket as never);
  const heard: string[] = [];
  const link = transportFor('http://service').open({
    onOpen: () => heard.push('open'),
    onText: () => {},
    onClose: () => heard.push('close'),
  });
  link.close();
  // Lets the socket's timer fire: `opened` rises to 1 and falls back to 0.
  await new Promise((resolve) => setTimeout(resolve, 10));
  expect(PhoneSocket.opened).toBe(0);
  expect(heard).toEqual(['close']);
});
