const rate = 16_000;

/** A short tune as a WAV file, in place of a recorded voice. `notes`: frequencies of a third of a second each. */
export function tune(notes: number[]): Uint8Array {
  const perNote = Math.floor(rate / 3);
  const samples = Buffer.alloc(notes.length * perNote * 2);
  notes.forEach((frequency, note) => {
    for (let index = 0; index < perNote; index++) {
      const fade = Math.min(1, index / 400, (perNote - index) / 1600);
      const value = Math.sin((2 * Math.PI * frequency * index) / rate) * fade * 9000;
      samples.writeInt16LE(Math.round(value), (note * perNote + index) * 2);
    }
  });
  const header = Buffer.alloc(44);
  header.write('RIFF', 0);
  header.writeUInt32LE(36 + samples.length, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(rate, 24);
  header.writeUInt32LE(rate * 2, 28);
  header.writeUInt16LE(2, 32);
  header.writeUInt16LE(16, 34);
  header.write('data', 36);
  header.writeUInt32LE(samples.length, 40);
  return Buffer.concat([header, samples]);
}
