export function onPageEnd(listener: () => void): () => void {
  // At "pagehide" it is too late for the database.
  addEventListener('beforeunload', listener);
  return () => removeEventListener('beforeunload', listener);
}
