import * as v from 'valibot';

/** Shared argument checks. The size limits only prevent a faulty client from filling the disk. */
export const id = v.pipe(v.string(), v.nonEmpty(), v.maxLength(100));
export const address = v.pipe(
  v.string(),
  v.maxLength(300),
  v.regex(/^[^@/\s]+@[^@/\s]+$/, 'This is no address.'),
);
export const archiveId = v.pipe(v.string(), v.regex(/^[0-9a-v]{1,13}$/, 'This is no archive id.'));
const upTo = (length: number) => v.pipe(v.string(), v.maxLength(length, 'This text is too long.'));
export const text = upTo(1000);
export const longText = upTo(100_000);
export const email = v.pipe(
  v.string(),
  v.trim(),
  v.toLowerCase(),
  v.maxLength(254),
  v.email('This is no e-mail address.'),
);
export const list = <Item extends v.GenericSchema>(item: Item) => v.pipe(v.array(item), v.maxLength(2000));
/** Accepts both undefined and null. */
export const optional = <Schema extends v.GenericSchema>(schema: Schema) =>
  v.pipe(
    v.nullish(schema),
    v.transform((value) => value ?? undefined),
  );
/** Accepts a field that the app sends and this service doesn't need. */
export const unused = v.pipe(
  v.optional(v.unknown()),
  v.transform(() => undefined),
);
export const newPassword = v.pipe(
  v.string(),
  v.minLength(6, 'A password has at least 6 characters.'),
  v.maxLength(32, 'A password has at most 32 characters.'),
);
export const name = v.pipe(v.string(), v.trim(), v.nonEmpty('A name is missing.'), v.maxLength(100));
