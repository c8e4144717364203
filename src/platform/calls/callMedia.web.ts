/*
 * Handles the media of calls with the browser's own functions. The picture's size and rate are
 * only preferences, so a camera that can't meet them still opens.
 */
import type { CallMedia } from './callMedia';

const PICTURE = {
  facingMode: 'user',
  width: { ideal: 640 },
  height: { ideal: 360 },
  frameRate: { ideal: 30 },
};

export const callMedia: CallMedia = {
  capture: ({ video }) => navigator.mediaDevices.getUserMedia({ audio: true, video: video && PICTURE }),
  release(stream) {
    for (const track of stream.getTracks()) {
      track.stop();
    }
  },
  play(stream) {
    const player = new Audio();
    player.srcObject = stream;
    player.play().catch(console.error);
    return () => {
      player.srcObject = null;
    };
  },
  onCameraChange: () => () => {},
};
