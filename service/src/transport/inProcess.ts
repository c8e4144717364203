/*
 * Takes the place of the network between a client and a service. What passes between them is
 * delivered in microtasks, so neither side is called before the other's current call has returned,
 * and the order is kept.
 */
import {
  decodeFrame,
  encodeFrame,
  type Link,
  type LinkHandlers,
  type RequestFrame,
  type Transport,
} from 'core-client/wire';
import type { Service } from '../service.ts';

/** Connects clients to a service in the same process. All data is still converted to text, as for a network. */
export function inProcessTransport(service: Service, filesAddress = 'http://127.0.0.1'): Transport {
  return {
    filesAddress,
    open({ onOpen, onText, onClose }: LinkHandlers): Link {
      if (service.isClosed) {
        queueMicrotask(onClose);
        return { send() {}, close() {} };
      }
      let isOpen = true;
      const close = () => {
        if (!isOpen) {
          return;
        }
        // Cleared before disconnecting, so a repeated call does nothing and deliveries still
        // queued are dropped.
        isOpen = false;
        service.disconnect(connection);
        queueMicrotask(onClose);
      };
      const connection = service.connect({
        filesAddress,
        ipAddress: '127.0.0.1',
        send: (frame) => {
          const text = encodeFrame(frame);
          queueMicrotask(() => isOpen && onText(text));
        },
        // Microtasks run in order, so this comes after all frames sent earlier.
        confirm: (onArrived) => queueMicrotask(() => isOpen && onArrived()),
        close,
      });
      queueMicrotask(onOpen);
      return {
        send: (text) => {
          queueMicrotask(() => isOpen && service.answer(connection, decodeFrame(text) as RequestFrame));
        },
        close,
      };
    },
  };
}
