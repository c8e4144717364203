/** Samples in a second, of everything that the service records or plays. */
export const RATE = 16_000;

const headerSize = 44;

export function wavOf(samples: Int16Array): Uint8Array {
  const wav = Buffer.alloc(headerSize + samples.length * 2);
  wav.write('RIFF', 0);
  wav.writeUInt32LE(wav.length - 8, 4);
  wav.write('WAVEfmt ', 8);
  wav.writeUInt32LE(16, 16);
  wav.writeUInt16LE(1, 20);
  wav.writeUInt16LE(1, 22);
  wav.writeUInt32LE(RATE, 24);
  wav.writeUInt32LE(RATE * 2, 28);
  wav.writeUInt16LE(2, 32);
  wav.writeUInt16LE(16, 34);
  wav.write('data', 36);
  wav.writeUInt32LE(samples.length * 2, 40);
  Buffer.from(samples.buffer, samples.byteOffset, samples.byteLength).copy(wav, headerSize);
  return wav;
}

/** Of a file that `wavOf` has made. */
export function samplesOf(wav: Uint8Array): Int16Array {
  return new Int16Array(wav.slice(headerSize).buffer);
}
