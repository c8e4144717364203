import type { Recorder } from '../recorder';

let name = '';

export const recorder = {
  start: jest.fn(async (next: string) => {
    name = `${next}.mp4`;
  }),
  stop: jest.fn(async () => ({ uri: `file:///recordings/${name}`, name, type: 'audio/mp4' })),
} satisfies Recorder;
