import type { IncomingMessage } from 'node:http';
import { Refusal } from '../refusal.ts';

const limit = 20 * 1024 * 1024;

export async function bodyOf(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  // Read completely in any case: most clients only read an answer after they have sent everything.
  for await (const chunk of request as AsyncIterable<Buffer>) {
    size += chunk.length;
    if (size <= limit) {
      chunks.push(chunk);
    }
  }
  if (size > limit) {
    throw new Refusal('This is too large.', 413);
  }
  return Buffer.concat(chunks);
}

/** The common part of the platforms' different types for forms. */
interface Form {
  get(part: string): File | string | null;
}

export async function formOf(request: IncomingMessage): Promise<Form> {
  const body = new Uint8Array(await bodyOf(request));
  const headers = { 'Content-Type': request.headers['content-type'] ?? '' };
  try {
    return (await new Response(body, { headers }).formData()) as unknown as Form;
  } catch {
    throw new Refusal('This is no form.');
  }
}
