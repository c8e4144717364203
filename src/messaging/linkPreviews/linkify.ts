import { LinkifyIt } from 'linkify-it';
import tlds from 'tlds';

/** Finds the web and mail addresses of a text, for everything that makes them pressable or shows their previews. */
export const linkify = new LinkifyIt().tlds(tlds);
