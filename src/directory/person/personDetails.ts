/*
 * Merges what is known of a person with their address book entry into the texts and lists that the
 * details screen shows. `detailsOf` reads the different kinds of person through one loose shape,
 * puts the person's own values before those of the entry, removes duplicates and replaces missing
 * values by empty ones.
 */
import type { Id } from 'core-client';
import { upperFirst } from '../../app/language/upperFirst';
import type { AnyPerson } from '../../people/AnyPerson';
import { Contact } from '../../people/contacts/Contact';
import { isSameEmailAddress } from '../../people/contacts/emailHelpers';
import type { PhoneNumber } from '../../people/phones/PhoneNumber';
import { getUniquePhoneNumbers } from '../../people/phones/phoneNumberHelpers';
import type { UserStore } from '../../people/user/UserStore';

/** The shown details of a person; unknown ones are empty. */
export interface PersonDetails {
  role: string;
  position: string;
  companyName: string;
  emails: readonly { label: string; email: string }[];
  phones: readonly { id: Id; label: string; number: string; isUnverified: boolean }[];
}

type Shown = UserStore | AnyPerson;

/** Each kind of person has some of these fields. */
interface KnownFields {
  role?: string | null;
  position?: string | null;
  companyName?: string | null;
  email?: string | null;
  emails?: readonly EmailEntry[];
  phones?: readonly LabelledPhone[];
}

interface EmailEntry {
  email: string;
  label?: string;
  type?: string;
}

/**
 * A missing label is replaced by the number's `type` just when the shown person is a `Contact`;
 * for others it stays ''.
 */
type LabelledPhone = PhoneNumber & { label?: string; isVerified?: boolean };

/** `contact`: the same person in the phone's address book, whose details are added. */
export function detailsOf(person: Shown | undefined, contact?: Contact): PersonDetails {
  const { role, position, companyName, email, emails, phones } = (person ?? {}) as KnownFields;
  // A single `email` takes precedence: `emails` is read when it is empty or missing.
  const ownEmails = email ? [{ email }] : (emails ?? []);
  return {
    role: upperFirst(role ?? ''),
    position: upperFirst(position ?? ''),
    companyName: companyName || contact?.companyName || '',
    emails: uniqueEmails([...ownEmails, ...(contact?.emails ?? [])]).map((entry) => ({
      email: entry.email,
      label: asLabel(entry.label || entry.type),
    })),
    phones: getUniquePhoneNumbers<LabelledPhone>(phones, contact?.phones)
      .filter(({ number }) => number)
      .map(({ id, number, label, type, isVerified }) => ({
        id,
        number,
        // Undefined in the address book, which doesn't know whether a number is verified.
        isUnverified: isVerified === false,
        label: asLabel(label || (person instanceof Contact ? type : '')),
      })),
  };
}

/**
 * Keeps an entry if it is the first with its address, so the order of the input decides whose
 * label survives. With the same address at places 0 and 2, `findIndex` gives 0 for both and the
 * second is dropped. Entries without an address go too.
 */
function uniqueEmails(entries: readonly EmailEntry[]): EmailEntry[] {
  return entries.filter(
    ({ email }, place) =>
      email && entries.findIndex((other) => isSameEmailAddress(other.email, email)) === place,
  );
}

/**
 * Lower case comes first, so that 'HOME' becomes 'Home'; an undefined text becomes ''.
 */
const asLabel = (text = '') => upperFirst(text.toLowerCase());
