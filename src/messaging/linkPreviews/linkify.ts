import { LinkifyIt } from 'linkify-it';
import tlds from 'tlds';

class LinkDetector extends LinkifyIt {
  /** Tells cheaply of most texts that they hold no link. */
  pretest(text: string): boolean {
    return /[.:@]/.test(text);
  }
}

/** Finds the web and mail addresses of a text, for everything that makes them pressable or shows their previews. */
export const linkify = new LinkDetector({ fuzzyLink: true, tlds });
