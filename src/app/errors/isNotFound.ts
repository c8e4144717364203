const NOT_FOUND = 404;

/** Whether the service has failed because it doesn't have what it was asked about, or not any more. */
export function isNotFound(error: unknown): boolean {
  return (error as { code?: unknown } | undefined)?.code === NOT_FOUND;
}
