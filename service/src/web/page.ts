/*
 * Fetches the beginning of an HTML page over HTTP or HTTPS and tells which address it ended at.
 * `fetchPage` follows redirects itself, so each target passes through `webAddress` and `open` just
 * as the first address does. Failures surface as a `Refusal`.
 */
import { get as getPlain, type IncomingMessage } from 'node:http';
import { get as getSecure } from 'node:https';
import { Refusal } from '../refusal.ts';
import { checkHost, publicLookup } from './addresses.ts';

const timeLimit = 5000;
const sizeLimit = 512 * 1024;
const redirectsAllowed = 4;

export interface Page {
  /** The address after all redirects. */
  address: string;
  html: string;
}

const unreachable = () => new Refusal('The page can’t be reached.', 502);

function webAddress(text: string, base?: string): URL {
  const url = URL.canParse(text, base) ? new URL(text, base) : undefined;
  if (!url || !['http:', 'https:'].includes(url.protocol)) {
    throw new Refusal('This is no web address.');
  }
  return url;
}

/**
 * Resolves when the headers have come; the caller has to read or destroy the body. A refusal by
 * `publicLookup` arrives as an error of the request and is passed on unchanged.
 */
function open(url: URL, isAnywhereAllowed: boolean, signal: AbortSignal): Promise<IncomingMessage> {
  if (!isAnywhereAllowed) {
    checkHost(url.hostname);
  }
  return new Promise((resolve, reject) => {
    const get = url.protocol === 'https:' ? getSecure : getPlain;
    get(
      url,
      {
        signal,
        headers: { Accept: 'text/html', 'User-Agent': 'Kalvora link preview' },
        ...(!isAnywhereAllowed && { lookup: publicLookup }),
      },
      resolve,
    ).on('error', (error) => reject(error instanceof Refusal ? error : unreachable()));
  });
}

/** Only the beginning of a page is needed for a preview. */
async function beginning(response: IncomingMessage): Promise<string> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of response as AsyncIterable<Buffer>) {
    chunks.push(chunk);
    size += chunk.length;
    // Checked after adding, so the text may exceed the limit by part of a chunk. Leaving the loop
    // early also destroys the response.
    if (size > sizeLimit) {
      break;
    }
  }
  return Buffer.concat(chunks).toString();
}

/** `isAnywhereAllowed`: also requests pages on this machine and its networks. */
export async function fetchPage(text: string, isAnywhereAllowed: boolean): Promise<Page> {
  // One signal serves all hops and the reading of the body, so five seconds is the limit for
  // everything together.
  const signal = AbortSignal.timeout(timeLimit);
  let url = webAddress(text);
  // Four redirects allow five requests; a fifth redirect ends the loop as unreachable.
  for (let redirects = 0; redirects <= redirectsAllowed; redirects++) {
    const response = await open(url, isAnywhereAllowed, signal);
    const { statusCode = 0, headers } = response;
    if (statusCode >= 300 && statusCode < 400 && headers.location) {
      response.destroy();
      url = webAddress(headers.location, url.href);
      continue;
    }
    const isPage =
      statusCode === 200 && /^(text\/html|application\/xhtml)/.test(headers['content-type'] ?? '');
    if (!isPage) {
      response.destroy();
      throw unreachable();
    }
    try {
      // Without `await`, a failure while reading would bypass this `catch`.
      return { address: url.href, html: await beginning(response) };
    } catch {
      throw unreachable();
    }
  }
  throw unreachable();
}
