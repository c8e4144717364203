/** Any value of an event as text. */
export function textOf(value: unknown): string {
  return typeof value === 'object' && value ? JSON.stringify(value) : String(value ?? '');
}
