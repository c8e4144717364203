/*
 * Turns a page's HTML into the data of a link preview in a single synchronous parse. The parser's
 * callbacks gather the title, the description and the `og:` properties, and the result lays those
 * properties over the fallbacks.
 */
import type { OpenGraphData } from 'core-client';
import { Parser } from 'htmlparser2';
import type { Page } from './page.ts';

/** The first value of a property counts. Fallback: the page's title. */
export function openGraphOf({ address, html }: Page): OpenGraphData {
  const found: OpenGraphData = {};
  let title: string | undefined;
  let description: string | undefined;
  let isInTitle = false;
  const parser = new Parser({
    onopentag(tag, { property, name, content }) {
      // Text counts only until a title has some, so a second `title` element further down adds
      // nothing.
      isInTitle = tag === 'title' && title === undefined;
      if (tag !== 'meta' || !content) {
        return;
      }
      const key = property ?? name ?? '';
      if (key.startsWith('og:')) {
        found[key] ??= content;
      }
      if (key === 'description') {
        description ??= content;
      }
    },
    ontext(text) {
      if (isInTitle) {
        title = (title ?? '') + text;
      }
    },
    onclosetag() {
      isInTitle = false;
    },
  });
  parser.end(html);
  // An image such as `/a.png` is resolved against the page's address; one that can't be parsed
  // stays as found.
  const image = found['og:image'];
  return {
    'og:url': address,
    'og:title': title?.trim(),
    'og:description': description,
    ...found,
    ...(image && URL.canParse(image, address) && { 'og:image': new URL(image, address).href }),
  };
}
