/*
 * Plays both ends of a call between two test devices, with tones in place of microphones. A whole
 * talk subscribes to the streams of both sides, then calls, answers and waits until each side has
 * its stream.
 */
import type { MediaSession } from 'core-client';
import { chatHosts } from 'core-client/hosts';
import type { Device } from './clients.ts';
import { whistling } from './sound.ts';

export const offer = { mandatory: { OfferToReceiveAudio: true, OfferToReceiveVideo: false } } as const;
export const addressOf = (user: string) => `${user}@${chatHosts.ONE_TO_ONE_HOST}`;

/** Starts a call with a tone as its microphone. */
export async function call(
  device: Device,
  to: string,
  pitch = 400,
  id = `call-to-${to}`,
): Promise<MediaSession> {
  const session = device.chat.getJingle().createMediaSession(to, id);
  session.addStream(whistling(pitch));
  await session.start(offer);
  return session;
}

/**
 * The default pitch differs from that of `call`, so a test can tell whose tone arrives:
 * `sounds(400)` accepts 360 to 440 Hz, `sounds(800)` 720 to 880.
 */
export async function answer(device: Device, pitch = 800): Promise<MediaSession> {
  const session = await device.next('jingle:incoming');
  session.addStream(whistling(pitch));
  await session.accept(offer);
  return session;
}

/** The sound of the device's next call. */
export function soundOf({ chat }: Device): Promise<MediaStream> {
  return new Promise((resolve) =>
    chat.on('jingle:remotestream:added', (_session, stream) => resolve(stream)),
  );
}

/** An answered call. */
export async function talk(caller: Device, callee: Device) {
  // Subscribed before the call starts, since a stream added earlier than its listener would be
  // missed.
  const sounds = Promise.all([soundOf(caller), soundOf(callee)]);
  const calling = await call(caller, callee.jid);
  const answering = await answer(callee);
  const [heardByCaller, heardByCallee] = await sounds;
  return { calling, answering, heardByCaller, heardByCallee };
}
