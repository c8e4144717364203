/** Rules for the form checks, joined with "|" where a field has several. */
export const EMAIL = 'required|email';
export const MIN_6 = 'min:6';
export const MAX_32 = 'max:32';

/** The empty text matches as well. */
export const NUMERIC = /^[0-9]*$/;

/** A name may contain none of these. */
export const SPECIAL_CHARS = '.!@#$%^&()+=[];{}\\/|"?<>\'*';

export const QUOTATION_MARKS = /".*"/;
