import { permissions } from '../device/permissions';

/** The microphone and the camera while somebody calls, and the other side's sound. */
export interface CallMedia {
  /** Opens the microphone, and the front camera when it is wanted. Fails unless it gets all that it has asked for. */
  capture(wanted: { video: boolean }): Promise<MediaStream>;
  /** Turns off all that the stream was captured from. */
  release(stream: MediaStream): void;
  /** Lets the user hear the stream until the operation that it yields is called. */
  play(stream: MediaStream): () => void;
}

/** Its code is run, and its peer connections are made known to everybody, when the first call needs them. */
function loadWebRtc() {
  const webRtc = require('react-native-webrtc') as typeof import('react-native-webrtc');
  if (!globalThis.RTCPeerConnection) {
    webRtc.registerGlobals();
  }
  return webRtc;
}

export const callMedia: CallMedia = {
  async capture({ video }) {
    // The call goes on without it, but is not heard in a wireless headset.
    await permissions.request(['BLUETOOTH_CONNECT']).catch(console.error);
    const picture = { facingMode: 'user', width: 640, height: 360, frameRate: 30 };
    const captured = await loadWebRtc().mediaDevices.getUserMedia({ audio: true, video: video && picture });
    const stream = captured as unknown as MediaStream;
    // When the user allows only one of the two, the phone opens that one and says nothing. An iPhone without a camera
    // has a picture from nowhere.
    const hasCamera = stream.getVideoTracks()[0]?.getSettings().deviceId;
    if (!stream.getAudioTracks().length || (video && !hasCamera)) {
      callMedia.release(stream);
      throw new Error('The microphone or the camera may not be used');
    }
    return stream;
  },
  release(stream) {
    for (const track of stream.getTracks()) {
      track.stop();
    }
    (stream as { release?(): void }).release?.();
  },
  // The phone plays by itself whatever comes in.
  play: () => () => {},
};
