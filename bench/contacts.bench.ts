/*
 * Times the comparison of 5,000 phone contacts, one of them changed, with those a store already
 * holds, against turning the same contacts into JSON.
 */
import { Contact } from '../src/people/contacts/Contact';
import { ContactsStore } from '../src/people/contacts/ContactsStore';
import { readPhoneContact } from '../src/people/contacts/readPhoneContact';
import { sampleContact } from '../src/platform/contacts/sampleContacts';
import { measure, report } from './report';

test('contacts', () => {
  const book = Array.from({ length: 5000 }, (_, place) => sampleContact(place));
  const store = new ContactsStore();
  store.contacts = book.map(Contact.deserializeRawContact);
  // Made as a new object after the store is filled, so the store keeps the old company name and
  // exactly this entry differs.
  const changed = { ...book[2500]!, organizationName: 'Another company' };
  book[2500] = changed;

  const comparing = measure(() => {
    const differing = book.filter(
      (entry) => !store.getContactByMobileId(entry.identifier)?.isEqualToSync(readPhoneContact(entry)),
    );
    expect(differing).toEqual([changed]);
  });
  const serialising = measure(() => JSON.stringify(book));
  report('Comparing 5,000 contacts read again, to serialising them', comparing, serialising, 2);
});
