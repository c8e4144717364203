import { useEffect, useState } from 'react';
import { linkify } from '../../messaging/linkPreviews/linkify';
import {
  isWebAddress,
  type OpenGraphData,
  openGraphStore,
} from '../../messaging/linkPreviews/openGraphStore';

/** A message with thousands of links would otherwise make every reader's phone send as many requests. */
const MOST_PREVIEWS = 10;

/**
 * The previews of a text's links once all of them are loaded, and none when one fails. They stay those of the first
 * text.
 */
export function useLinkPreviews(text: string): readonly OpenGraphData[] {
  const [addresses] = useState(() => addressesIn(text));
  // Cached previews are shown at once, so that the messages don't jump when the user scrolls back.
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

/** Only web pages: mail addresses have no preview. */
function addressesIn(text: string): string[] {
  const links = (linkify.pretest(text) && linkify.match(text)) || [];
  return links
    .map(({ url }) => url)
    .filter(isWebAddress)
    .slice(0, MOST_PREVIEWS);
}
