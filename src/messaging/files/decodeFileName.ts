/** A file's name as people read it. Names travel percent-encoded; one that isn't stays as it is. */
export function decodeFileName(name: string): string {
  try {
    return decodeURIComponent(name);
  } catch {
    return name;
  }
}
