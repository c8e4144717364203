import type { InCallAudio } from './inCallAudio';

interface Tone {
  frequencies: number[];
  volume: number;
  /** Each sound is followed by silence. */
  soundSeconds: number;
  silenceSeconds: number;
}

const RINGTONE: Tone = { frequencies: [440, 480], volume: 0.1, soundSeconds: 1, silenceSeconds: 2 };
const RINGBACK: Tone = { frequencies: [425], volume: 0.03, soundSeconds: 1, silenceSeconds: 4 };

/** A tone that is repeated until it is told to stop. */
function repeating({ frequencies, volume, soundSeconds, silenceSeconds }: Tone) {
  let context: AudioContext | undefined;
  const stop = () => {
    context?.close().catch(console.error);
    context = undefined;
  };
  const start = () => {
    stop();
    // Before the page's first touch the browser keeps it silent, which is no error.
    context = new AudioContext();
    const { sampleRate } = context;
    const buffer = context.createBuffer(1, (soundSeconds + silenceSeconds) * sampleRate, sampleRate);
    const samples = buffer.getChannelData(0);
    for (let place = 0; place < soundSeconds * sampleRate; place++) {
      const radians = (2 * Math.PI * place) / sampleRate;
      samples[place] = frequencies.reduce((sum, tone) => sum + volume * Math.sin(tone * radians), 0);
    }
    const player = new AudioBufferSourceNode(context, { buffer, loop: true });
    player.connect(context.destination);
    player.start();
  };
  return { start, stop };
}

const ringtone = repeating(RINGTONE);
const ringback = repeating(RINGBACK);

/** A browser chooses where its sound goes by itself, and has no ear. */
export const inCallAudio: InCallAudio = {
  start() {},
  stop() {},
  forceSpeaker() {},
  startRingtone: ringtone.start,
  stopRingtone: ringtone.stop,
  startRingback: ringback.start,
  stopRingback: ringback.stop,
  turnScreenOff() {},
  turnScreenOn() {},
  onProximity: () => () => {},
};
