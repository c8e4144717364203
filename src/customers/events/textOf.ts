/** A value of an event as it can be shown, whatever it is. */
export function textOf(value: unknown): string {
  return typeof value === 'object' && value ? JSON.stringify(value) : String(value ?? '');
}
