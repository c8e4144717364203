/**
 * Loads the media module on first demand and keeps it, so that running calls can get it
 * synchronously.
 */
export type Studio = typeof import('./media/studio.ts');

let loaded: Studio | undefined;

export async function openStudio(): Promise<Studio> {
  loaded ??= await import('./media/studio.ts');
  return loaded;
}

/** For calls that have media already. */
export function studio(): Studio {
  if (!loaded) {
    throw new Error('Nobody has opened the studio yet');
  }
  return loaded;
}
