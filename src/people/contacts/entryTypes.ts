/*
 * Translates the labels of the phone's address book into the service's entry types with a label to
 * show. Phone and e-mail labels are looked up in tables and get a text in the current language;
 * address labels are matched by their upper-case form. What is not recognised becomes OTHER and
 * keeps the user's own words as its label.
 */
import type { ContactFieldType } from 'core-client';
import type { MessageDescriptor } from 'react-intl';
import { intl } from '../../app/language/intl';
import { phoneContactLabelMessages as labels } from './texts';

type Types = ReadonlyMap<string | undefined, [value: string, text: MessageDescriptor]>;

const OTHER = 'OTHER';
const ADDRESS_TYPES = ['HOME', 'WORK', OTHER];

const PHONE_TYPES: Types = new Map([
  ['home', ['HOME', labels.labelPhoneHome]],
  ['mobile', ['CELLPHONE', labels.labelPhoneCellphone]],
  ['work', ['WORK', labels.labelPhoneWork]],
  ['pager', ['PAGER', labels.labelPhonePager]],
  ['fax_work', ['FAX_WORK', labels.labelPhoneFaxWork]],
  ['fax_home', ['FAX_HOME', labels.labelPhoneFaxHome]],
]);

/**
 * The service type is the same for 'home' and 'mobile', so the two can't be told apart afterwards.
 */
const EMAIL_TYPES: Types = new Map([
  ['home', ['PRIVATE', labels.labelEmailPrivate]],
  ['mobile', ['PRIVATE', labels.labelEmailPrivate]],
  ['work', ['WORK', labels.labelEmailWork]],
]);

/** Takes a label of the phone's address book, where the user may have written words of their own. */
export function convertRawPhoneType(label: string | undefined): ContactFieldType {
  return convert(label, PHONE_TYPES, labels.labelPhoneOther);
}

export function convertRawEmailType(label: string | undefined): ContactFieldType {
  return convert(label, EMAIL_TYPES, labels.labelEmailOther);
}

export function convertRawAddressType(label = ''): ContactFieldType {
  // Any spelling of a known type matches and drops its label: 'Home' gives HOME with ''. 'Cabin'
  // gives OTHER with 'Cabin'.
  const value = label.toUpperCase();
  return ADDRESS_TYPES.includes(value) ? { value, label: '' } : { value: OTHER, label };
}

function convert(label: string | undefined, types: Types, other: MessageDescriptor): ContactFieldType {
  // The table lookup is exact, unlike the test for 'other': 'work' is found, 'Work' becomes OTHER
  // with the label 'Work', and 'Other' gets the translated text. A missing label gives OTHER with
  // ''.
  const [value, text] = types.get(label) ?? [OTHER, label?.toUpperCase() === OTHER ? other : undefined];
  return { value, label: text ? format(text) : (label ?? '') };
}

let formatted = new Map<MessageDescriptor, string>();
let language: unknown;

/** An address book has thousands of entries and ten labels, and formatting costs more than all else of an entry. */
function format(text: MessageDescriptor): string {
  // Texts formatted in the former language must not be reused, so another messages object empties
  // the cache.
  if (language !== intl.messages) {
    language = intl.messages;
    formatted = new Map();
  }
  const known = formatted.get(text) ?? intl.formatMessage(text);
  formatted.set(text, known);
  return known;
}
