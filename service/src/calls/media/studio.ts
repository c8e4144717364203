/** All that carries sound and pictures. It takes long to load, so that it is only loaded for the first call. */
export { DeviceMedia } from './deviceMedia.ts';
export { Listener } from './listener.ts';
export { Mixer, type Seat } from './mixer.ts';
export { PlayedMedia } from './playedMedia.ts';
export { Recorder } from './recorder.ts';
