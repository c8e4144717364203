import { useEffect, useState } from 'react';
import { linkify } from '../../messaging/linkPreviews/linkify';
import {
  isWebAddress,
  type OpenGraphData,
  openGraphStore,
} from '../../messaging/linkPreviews/openGraphStore';

/** Nobody reads more, and a message of thousands of links would have every reader's phone ask for them all. */
const MOST_PREVIEWS = 10;

/**
 * The previews of a text's links, once all of them are there; none when one can't be had. They stay those of the
 * text that was drawn first.
 */
export function useLinkPreviews(text: string): readonly OpenGraphData[] {
  const [addresses] = useState(() => addressesIn(text));
  // What was shown before is there at once, so that scrolling back doesn't move the messages.
  const [previews, setPreviews] = useState(() =>
    addresses.flatMap((address) => openGraphStore.data.get(address) ?? []),
  );
  const isComplete = previews.length === addresses.length;

  useEffect(() => {
    if (isComplete) {
      return;
    }
    let isGone = false;
    Promise.all(addresses.map((address) => openGraphStore.getData(address))).then(
      (found) => !isGone && setPreviews(found),
      () => {},
    );
    return () => {
      isGone = true;
    };
  }, [addresses, isComplete]);

  return isComplete ? previews : [];
}

/** Of web pages alone: nobody has a preview of a mail address. */
function addressesIn(text: string): string[] {
  const links = (linkify.pretest(text) && linkify.match(text)) || [];
  return links
    .map(({ url }) => url)
    .filter(isWebAddress)
    .slice(0, MOST_PREVIEWS);
}
