import { AppState, Platform } from 'react-native';
import type { MediaStreamTrack as NativeTrack } from 'react-native-webrtc';
import { kalvoraNative } from '../../../modules/kalvora-native';
import { permissions } from '../device/permissions';

/** Microphone, camera and sound of calls. */
export interface CallMedia {
  /** Opens the microphone, and the front camera if wanted. Fails unless it gets all of them. */
  capture(wanted: { video: boolean }): Promise<MediaStream>;
  /** Turns off the stream's microphone and camera. */
  release(stream: MediaStream): void;
  /** Plays the stream until the returned function is called. */
  play(stream: MediaStream): () => void;
  /**
   * Calls the listener when the phone stops the camera, and when it goes on: an iPhone does both with the app on screen,
   * Android stops it for another app that uses it. Yields the function that unsubscribes.
   */
  onCameraChange(listener: (isOn: boolean) => void): () => void;
}

/** The last camera that was opened. */
let camera: NativeTrack | undefined;
let isCameraStopped = false;

if (Platform.OS === 'android') {
  kalvoraNative?.addListener('CameraChange', ({ isOn }) => {
    isCameraStopped = !isOn;
  });
  AppState.addEventListener('change', (state) => {
    if (state === 'active' && isCameraStopped && camera?.readyState === 'live') {
      // The user is back from the app that has taken the camera. Nothing else opens it again.
      camera.enabled = false;
      camera.enabled = true;
    }
  });
}

/** Loaded with the first call, and made available globally, as the client library expects. */
function loadWebRtc() {
  const webRtc = require('react-native-webrtc') as typeof import('react-native-webrtc');
  if (!globalThis.RTCPeerConnection) {
    webRtc.registerGlobals();
  }
  return webRtc;
}

export const callMedia: CallMedia = {
  async capture({ video }) {
    // Without the permission the call works, but not with a wireless headset.
    await permissions.request(['BLUETOOTH_CONNECT']).catch(console.error);
    const picture = { facingMode: 'user', width: 640, height: 360, frameRate: 30 };
    const captured = await loadWebRtc().mediaDevices.getUserMedia({ audio: true, video: video && picture });
    const stream = captured as unknown as MediaStream;
    // When the user allows only one of the two, the phone opens that one without an error. An iPhone without a camera
    // yields a video track without a source.
    const hasCamera = stream.getVideoTracks()[0]?.getSettings().deviceId;
    if (!stream.getAudioTracks().length || (video && !hasCamera)) {
      callMedia.release(stream);
      throw new Error('The microphone or the camera may not be used');
    }
    if (video && Platform.OS === 'android') {
      camera = captured.getVideoTracks()[0];
      camera?._setVideoEffects(['upright']);
    }
    return stream;
  },
  release(stream) {
    for (const track of stream.getTracks()) {
      track.stop();
    }
    (stream as { release?(): void }).release?.();
  },
  // Phones play incoming sound by themselves.
  play: () => () => {},
  onCameraChange(listener) {
    const subscription =
      Platform.OS === 'android'
        ? kalvoraNative?.addListener('CameraChange', ({ isOn }) => listener(isOn))
        : AppState.addEventListener(
            'change',
            (state) => state === 'inactive' || listener(state === 'active'),
          );
    return () => subscription?.remove();
  },
};
