import { MediaStream, type MediaStreamTrack, RTCPeerConnection } from 'werift';
import { type Heard, Listener } from '../calls/media/listener.ts';
import { PlayedMedia } from '../calls/media/playedMedia.ts';
import { tune } from '../sound/tune.ts';

/** Provides WebRTC as phones and browsers have it, for the media links of calls. */
export function installWebRtc(): void {
  Object.assign(globalThis, { RTCPeerConnection, MediaStream });
}

const open = new Set<() => void>();

/** A microphone with a tone of this frequency in hertz. */
export function whistling(pitch: number): globalThis.MediaStream {
  const whistler = new PlayedMedia().say(tune([pitch]));
  open.add(() => whistler.close());
  return new MediaStream([whistler.voice]) as unknown as globalThis.MediaStream;
}

/** Waits until the stream has this sound. */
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

/** On a busy machine parts of the tone are missing. */
export const sounds = (pitch: number) => (heard: Heard) => Math.abs(heard.pitch - pitch) < pitch / 10;
