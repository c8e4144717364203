/** Fails with the HTTP `status` when the answer isn't a picture. */
export async function fetchPicture(url: string): Promise<Response> {
  const response = await fetch(url);
  if (!response.ok) {
    throw Object.assign(new Error(`${url} answered with ${response.status}`), { status: response.status });
  }
  return response;
}

/** Most downloads are refreshes, and most pictures haven't changed. */
export function isSamePicture(one: ArrayBuffer, other: ArrayBuffer): boolean {
  const bytes = new Uint8Array(other);
  return one.byteLength === bytes.length && new Uint8Array(one).every((byte, place) => byte === bytes[place]);
}
