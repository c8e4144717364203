import type { Reference } from 'core-client';
import * as v from 'valibot';
import { list, text } from '../arguments.ts';

function isFileRecord(uri: string): boolean {
  try {
    const file: unknown = JSON.parse(uri);
    return typeof file === 'object' && file !== null && 'id' in file;
  } catch {
    return false;
  }
}

/** Positions are left empty where a reference stands for the whole message. */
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
