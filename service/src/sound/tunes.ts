import { tune } from './tune.ts';

const [C, D, E, F, G, A, B, high] = [262, 294, 330, 349, 392, 440, 494, 523] as const;

/** What the service plays to people, made when the file is loaded in place of recordings. */
export const holdMusic = tune([C, E, G, E, F, A, high, A, G, B, D, B, C, G, E, 0]);
