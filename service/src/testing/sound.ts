import { MediaStream, type MediaStreamTrack, RTCPeerConnection } from 'werift';
import { type Heard, Listener } from '../calls/media/listener.ts';
import { PlayedMedia } from '../calls/media/playedMedia.ts';
import { tune } from '../sound/tune.ts';

/** What a phone or a browser has: sessions of calls make their media links with these. */
export function installWebRtc(): void {
  Object.assign(globalThis, { RTCPeerConnection, MediaStream });
}

const open = new Set<() => void>();

/** A microphone into which somebody whistles this tone, in hertz. */
export function whistling(pitch: number): globalThis.MediaStream {
  const whistler = new PlayedMedia().say(tune([pitch]));
  open.add(() => whistler.close());
  return new MediaStream([whistler.voice]) as unknown as globalThis.MediaStream;
}

/** Waits until the stream sounds like that. */
export async function hears(
  stream: globalThis.MediaStream,
  isExpected: (heard: Heard) => boolean,
): Promise<Heard> {
  const [track] = stream.getAudioTracks() as unknown as MediaStreamTrack[];
  const listener = new Listener(track!);
  try {
    for (const end = Date.now() + 20_000; ; await new Promise((resolve) => setTimeout(resolve, 20))) {
      if (isExpected(listener.heard)) {
        return listener.heard;
      }
      if (Date.now() > end) {
        throw new Error(`Only this was heard: ${JSON.stringify(listener.heard)}`);
      }
    }
  } finally {
    listener.close();
  }
}

/** An open microphone would keep the tests from ending. */
export function closeMicrophones(): void {
  for (const close of open) {
    close();
  }
  open.clear();
}

/** On a busy machine some of the tone is missing. */
export const sounds = (pitch: number) => (heard: Heard) => Math.abs(heard.pitch - pitch) < pitch / 10;
