import type { Transport } from './wire.ts';

const registered = new Map<string, Transport>();

/** Makes every client with this `CORE_ENV` use `transport`, for instance one to a service in the same process. */
export function registerTransport(env: string, transport: Transport): void {
  registered.set(env, transport);
}

export function transportFor(env: string): Transport {
  return registered.get(env) ?? webSocketTransport(env);
}

function webSocketTransport(serviceAddress: string): Transport {
  const address = serviceAddress.replace(/\/+$/, '');
  return {
    filesAddress: address,
    open({ onOpen, onText, onClose }) {
      const socket = new WebSocket(`${address.replace(/^http/, 'ws')}/link`);
      let isClosed = false;
      // Race: Android can't close a socket that is still opening, so it is closed afterwards.
      socket.onopen = () => (isClosed ? socket.close() : onOpen());
      socket.onmessage = ({ data }) => onText(String(data));
      socket.onclose = onClose;
      return {
        send: (text) => socket.send(text),
        close() {
          isClosed = true;
          socket.close();
        },
      };
    },
  };
}
