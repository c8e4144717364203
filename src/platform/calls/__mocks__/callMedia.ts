import type { CallMedia } from '../callMedia';

/** A microphone or camera that is turned on. */
export interface FakeTrack {
  kind: 'audio' | 'video';
  enabled: boolean;
  readyState: 'live' | 'ended';
}

/** All microphones and cameras that a test has opened, in order. */
export const capturedTracks: FakeTrack[] = [];

export const liveTracks = () => capturedTracks.filter(({ readyState }) => readyState === 'live');

export function fakeStream(...kinds: FakeTrack['kind'][]): MediaStream {
  const tracks = kinds.map((kind): FakeTrack => ({ kind, enabled: true, readyState: 'live' }));
  const ofKind = (kind: string) => tracks.filter((track) => track.kind === kind);
  return {
    getTracks: () => tracks,
    getAudioTracks: () => ofKind('audio'),
    getVideoTracks: () => ofKind('video'),
  } as unknown as MediaStream;
}

const cameraListeners = new Set<(isOn: boolean) => void>();

/** Simulates that the phone stops the camera, or lets it go on. */
export function setCameraOn(isOn: boolean): void {
  for (const listener of cameraListeners) {
    listener(isOn);
  }
}

export const callMedia = {
  capture: jest.fn(async ({ video }: { video: boolean }) => {
    const stream = video ? fakeStream('audio', 'video') : fakeStream('audio');
    capturedTracks.push(...(stream.getTracks() as unknown as FakeTrack[]));
    return stream;
  }),
  release(stream) {
    for (const track of stream.getTracks() as unknown as FakeTrack[]) {
      track.readyState = 'ended';
    }
  },
  play: jest.fn(() => () => {}),
  onCameraChange(listener) {
    cameraListeners.add(listener);
    return () => cameraListeners.delete(listener);
  },
} satisfies CallMedia;
