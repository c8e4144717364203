/** An answer other than the picture is a failure that carries its HTTP `status`. */
export async function fetchPicture(url: string): Promise<Response> {
  const response = await fetch(url);
  if (!response.ok) {
    throw Object.assign(new Error(`${url} answered with ${response.status}`), { status: response.status });
  }
  return response;
}
