/*
 * Checks the references that come with a message and fills in what was left out, so that later
 * code gets complete ones. A mention passes with any `uri`, whereas a file has to carry a JSON
 * record in it.
 */
import type { Reference } from 'core-client';
import * as v from 'valibot';
import { list, text } from '../arguments.ts';

/** Others search for files by their names. */
const file = v.looseObject({ id: v.union([v.string(), v.number()]), name: v.nullish(v.string()) });

function isFileRecord(uri: string): boolean {
  try {
    // The name may be missing but the id may not: {"id":7} passes, {"name":"a.pdf"} doesn't.
    // JSON.parse throws on other text, which counts as "no file" too.
    return v.is(file, JSON.parse(uri));
  } catch {
    return false;
  }
}

/** Empty when a reference stands for the whole message. */
const position = v.pipe(
  v.optional(v.union([v.number(), v.literal('')]), 0),
  v.transform((value) => value || 0),
);
const word = v.optional(text, '');

const reference: v.GenericSchema<unknown, Reference> = v.pipe(
  v.object({
    type: v.picklist(['mention', 'file']),
    begin: position,
    end: position,
    uri: v.optional(v.pipe(v.string(), v.maxLength(10_000)), ''),
    anchor: word,
    text: word,
  }),
  v.check(({ type, uri }) => type === 'mention' || isFileRecord(uri), 'This names no file.'),
);

export const references = list(reference);
