/*
 * Sends completely filled records through the app's models and compares what comes out with what
 * went in. The customer and the company make the full trip: a second user saves them, the app
 * loads them, changes one field in a restored copy and saves, and the second user reads them
 * again. The phone and the address book's entry skip the service and are only deserialized,
 * restored and serialized.
 */
import type { CompanyUpdate, ContactUpload, CustomerUpdate, Phone } from 'core-client';
import { fill, type Model, toRecord } from '../app/state/model';
import { signIn, signInElsewhere, startApp } from '../testing/app';
import { Contact } from './contacts/Contact';
import { Company } from './customers/Company';
import { Participant } from './customers/Participant';
import { UserPhone } from './phones/UserPhone';

/**
 * A record with all its fields: a new field has to be filled in here, and the test then tells whether the app and the
 * service keep it. The service takes these records only whole, so a field that the app drops would be deleted for
 * everybody with the next save.
 */
type Whole<Value> = { [Name in keyof Value]-?: Whole<NonNullable<Value[Name]>> };

/**
 * Used in both the company and the customer, so each of the two models has to keep all four links.
 */
const social = {
  facebook_url: 'https://facebook.example/a',
  twitter_url: 'https://twitter.example/a',
  instagram_url: 'https://instagram.example/a',
  linkedin_url: 'https://linkedin.example/a',
};

/** As it comes back after the end of the app. */
function restored<Kind extends Model>(made: Kind, model: Kind): Kind {
  // Going through JSON text leaves only what `toRecord` gives and what text can hold, so a field
  // that isn't saved is missing from the copy. `made` is filled in place, which is why callers
  // pass a new model.
  fill(made, JSON.parse(JSON.stringify(toRecord(model))));
  return made;
}

test('a customer and a company keep all that an agent has not changed', async () => {
  const { companiesStore, participantsStore, userStore } = await startApp();
  await signIn('agent@example.com');
  // This client belongs to another user, so the checks below see what the service holds and not
  // what the app has in memory.
  const { Csg } = await signInElsewhere('hanna@example.com');
  const company: Whole<CompanyUpdate> = {
    account_id: userStore.accountId!,
    participantcompany_id: 'hotel-masen',
    company: { company_name: 'Hotel Måsen', website: 'https://masen.example', social },
    address: { city: 'Ystad', country: 'Sweden' },
  };
  const customer: Whole<CustomerUpdate> = {
    participant_id: 'c-sandell',
    participantcompany_id: 'hotel-masen',
    first_name: 'Britta',
    last_name: 'Sandell',
    profile: {
      email: [{ email_address: 'britta@example.com', label: 'Work', verified: true }],
      phones: [{ number: '+46701740622', label: 'Boat', verified: true }],
      social,
    },
    address: {
      address_line_1: 'Storgatan 1',
      address_line_2: 'Floor 2',
      city: 'Ystad',
      country: 'Sweden',
      pincode: '27131',
    },
  };
  // The company goes first because the customer refers to it by `participantcompany_id`.
  await Csg.saveParticipantCompany(company);
  await Csg.saveParticipantDetails(customer);

  const heldCompany = await companiesStore.loadCompany('hotel-masen');
  // Only the city changes, from Ystad to Malmö. As the edit is made on a restored copy, a field
  // lost in loading, storing or saving would be missing from the record that is read back.
  await companiesStore.saveCompany(Object.assign(restored(new Company(), heldCompany), { city: 'Malmö' }));
  // `account_id` goes along with the save but isn't part of the record that is read, and `toEqual`
  // would fail on the difference.
  const { account_id: _, ...companyRecord } = company;
  expect(await Csg.getParticipantCompany('hotel-masen')).toEqual({
    ...companyRecord,
    address: { city: 'Malmö', country: 'Sweden' },
  });

  await participantsStore.getParticpantDetails('c-sandell');
  const held = participantsStore.getParticipantById('c-sandell')!;
  // The edit is made on a clone, so `held` still has the name Britta when `saveProfile` receives
  // the copy with Berit.
  const edited = restored(new Participant(), held).cloneForEditProfile();
  edited.firstName = 'Berit';
  await held.saveProfile(edited);
  // `toMatchObject` lets the service add fields of its own, but everything in `customer` still has
  // to be there, down to the `verified` marks of the email and the phone.
  expect(await Csg.getParticipantDetails('c-sandell')).toMatchObject({ ...customer, first_name: 'Berit' });
});

test("a phone and an address book's entry go to the service as they came", () => {
  const phone: Whole<Phone> = {
    phone_id: '7',
    phnum: '+46701740622',
    phone_name: 'Desk',
    phone_type: 'sip',
    receive_calls: 'yes',
    verified: 'yes',
    is_primary: true,
    sip_details: {
      registered: 'yes',
      registered_since: '2026-01-01',
      auto_provision: 'yes',
      address: '10.0.0.7',
      useragent: 'Desk phone 3',
      mac: '00:11:22:33:44:55',
    },
  };
  expect(restored(new UserPhone(), UserPhone.deserialize(phone)).serialize()).toEqual(phone);

  const type = { value: 'WORK', label: 'Work' };
  const entry: Whole<ContactUpload> = {
    mobile_contact_id: '12',
    name: 'Ann Berg',
    company_name: 'Berg & Co',
    homepage: 'https://berg.example',
    birth_date: '1980-02-03',
    phone_numbers: [{ phone_number: '+46701740633', type }],
    email_addresses: [{ email_address: 'ann@example.com', type }],
    addresses: [
      { street: 'Storgatan 1', postal_code: '27131', city: 'Ystad', state: 'Skåne', country: 'Sweden', type },
    ],
  };
  // Reading an entry takes a normalized number and a `contact_id`, which the upload doesn't have.
  // They are added only for reading, and the comparison with `entry` fails if `serializeToSync`
  // sends them back.
  const phone_numbers = entry.phone_numbers.map((one) => ({ ...one, normalized_phone_number: '' }));
  const contact = Contact.deserializeApiContact({ ...entry, phone_numbers, contact_id: '1' });
  contact.mobileId = entry.mobile_contact_id;
  expect(restored(new Contact(), contact).serializeToSync()).toEqual(entry);
});
