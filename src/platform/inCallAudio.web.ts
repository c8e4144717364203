import type { InCallAudio } from './inCallAudio';

const RING_SECONDS = 1;
const CYCLE_SECONDS = 3;
const TONES = [440, 480];

let ringing: AudioContext | undefined;

/** Before the page's first touch the browser keeps it silent, which is no error. */
function startRingtone(): void {
  stopRingtone();
  ringing = new AudioContext();
  const { sampleRate } = ringing;
  const cycle = ringing.createBuffer(1, CYCLE_SECONDS * sampleRate, sampleRate);
  const samples = cycle.getChannelData(0);
  for (let place = 0; place < RING_SECONDS * sampleRate; place++) {
    const radians = (2 * Math.PI * place) / sampleRate;
    samples[place] = TONES.reduce((sum, tone) => sum + 0.1 * Math.sin(tone * radians), 0);
  }
  const player = new AudioBufferSourceNode(ringing, { buffer: cycle, loop: true });
  player.connect(ringing.destination);
  player.start();
}

function stopRingtone(): void {
  ringing?.close().catch(console.error);
  ringing = undefined;
}

/** A browser chooses where its sound goes by itself, and has no ear. */
export const inCallAudio: InCallAudio = {
  start() {},
  stop() {},
  forceSpeaker() {},
  startRingtone,
  stopRingtone,
  turnScreenOff() {},
  turnScreenOn() {},
  onProximity: () => () => {},
};
