/**
 * Composes the log by arithmetic on the line's index alone, so the text is the same on each run.
 * Even indexes report a batch, and the odd one after it comments on the same batch.
 */
const origins = [
  'Kenya Gakuyuini',
  'Ethiopia Sidamo',
  'Colombia Huila',
  'Brazil Serra Negra',
  'Guatemala Antigua',
  'House blend',
  'Decaf',
  'Rwanda Nyamasheke',
];
const roasters = ['amara', 'oskar', 'yusuf', 'emil'];
const remarks = [
  'Nice and even.',
  'A bit quick at the end.',
  'Colour 62, as it should be.',
  'Slightly uneven, I’ve set a bag aside for @Amara.',
  'Smells of apricot 🍑',
  'Bag 12 was light, weighed again.',
  'Next one with 5° less, please.',
  'Cupped: 86.',
];

/** The roastery's log: a long conversation for scrolling, whose lines are all different. */
export function roastLog(length: number): { author: string; body: string }[] {
  return Array.from({ length }, (_, index) => {
    // A roaster writes three lines in a row, so a remark can come from somebody other than the one
    // who reported the batch.
    const author = roasters[Math.floor(index / 3) % roasters.length]!;
    const batch = 4000 + Math.floor(index / 2);
    if (index % 2) {
      return { author, body: `Batch ${batch}: ${remarks[(index * 5) % remarks.length]}` };
    }
    // Index 2 gives `Batch 4001: Decaf, 14 kg, out after 11:14.`
    const [minutes, seconds] = [9 + (index % 4), String((index * 7) % 60).padStart(2, '0')];
    const origin = origins[(index * 3) % origins.length];
    return {
      author,
      body: `Batch ${batch}: ${origin}, ${12 + (index % 3)} kg, out after ${minutes}:${seconds}.`,
    };
  });
}
