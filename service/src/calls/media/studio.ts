/** Everything that handles sound and video. It loads slowly, and so only with the first call. */
export { DeviceMedia } from './deviceMedia.ts';
export { Listener } from './listener.ts';
export { Mixer, type Seat } from './mixer.ts';
export { PlayedMedia } from './playedMedia.ts';
export { Recorder } from './recorder.ts';
