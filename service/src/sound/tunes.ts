const [C, D, E, F, G, A, B, high] = [262, 294, 330, 349, 392, 440, 494, 523] as const;

/** The tunes that callers hear where other services have recorded texts. */
export const notes = {
  hold: [C, E, G, E, F, A, high, A, G, B, D, B, C, G, E, 0],
  phone: [A, A, F, D, 0, 0, 0],
  greeting: [G, E, C, E, G, C, 0],
  recordingHelp: [C, D, E],
  beep: [880],
  openingHours: [E, G, high, 0, 0, 0],
  ordersMenu: [C, F, A, F, 0, 0, 0],
  holidays: [B, G, D, 0, 0, 0],
};
