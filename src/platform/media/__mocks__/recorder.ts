import type { Recorder } from '../recorder';

let name = '';
let onInterrupted = () => {};

/** Something else takes the microphone, such as an ordinary phone call. */
export function takeMicrophone(): void {
  onInterrupted();
}

export const recorder = {
  start: jest.fn(async (next: string, onInterruptedNext: () => void) => {
    name = `${next}.mp4`;
    onInterrupted = onInterruptedNext;
  }),
  stop: jest.fn(async () => {
    onInterrupted = () => {};
    return { uri: `file:///recordings/${name}`, name, type: 'audio/mp4' };
  }),
} satisfies Recorder;
