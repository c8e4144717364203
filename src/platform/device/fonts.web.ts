import { Asset } from 'expo-asset';
import type { FontFiles } from './fonts';

/** Until they are loaded, the browser uses the fallback fonts of each style. */
export async function loadFonts(files: FontFiles): Promise<void> {
  const faces = Object.entries(files).map(
    ([name, file]) => new FontFace(name, `url("${Asset.fromModule(file).uri}")`, { display: 'swap' }),
  );
  for (const face of faces) {
    document.fonts.add(face);
  }
  await Promise.all(faces.map((face) => face.load()));
}
