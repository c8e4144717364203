/**
 * Holds the seed data for customers, the companies they belong to and the csgs that conversations
 * are filed under. The three arrays are plain literals tied together by string ids: a customer's
 * `company` repeats an id from `companies`, and the conversations in inbox.ts name both a customer
 * and a csg by id. Those references are typed as `string`, so the compiler does not notice an id
 * without a match, and a renamed id has to change in each place that uses it.
 */
export const companies: { id: string; name: string; city: string; country: string }[] = [
  { id: 'hotel-masen', name: 'Hotel Måsen', city: 'Malmö', country: 'SWE' },
  { id: 'kaffehuset', name: 'Kaffehuset Norr', city: 'Umeå', country: 'SWE' },
  { id: 'cafe-lumiere', name: 'Café Lumière', city: 'Bruxelles', country: 'BEL' },
  { id: 'harbour-offices', name: 'Harbour Offices', city: 'København', country: 'DNK' },
  { id: 'alnoor', name: 'مقهى النور', city: 'Dubai', country: 'ARE' },
  { id: 'fjellstua', name: 'Fjellstua', city: 'Bergen', country: 'NOR' },
];

/**
 * Only `id` is required, so an entry can stand for a person of whom nothing else is known, as
 * 'c-visitor' does. Code that reads these fields has to cope with each of them being undefined,
 * alone or together.
 */
export interface CustomerSeed {
  id: string;
  firstName?: string;
  /**
   * May be missing while `firstName` is there, as for 'c-novak'; no entry has it the other way
   * round.
   */
  lastName?: string;
  title?: string;
  /**
   * An id from `companies`, not a display name: 'hotel-masen' leads to the entry named Hotel
   * Måsen.
   */
  company?: string;
  email?: string;
  /** Whether there is a mobile number. */
  phone?: boolean;
  city?: string;
  /**
   * The English name of the country, whereas `companies` uses three-letter codes: 'Sweden' here,
   * 'SWE' there. The two cannot be compared directly.
   */
  country?: string;
  picture?: boolean;
}

/** From well-known regulars to visitors of whom little is known. */
export const customers: CustomerSeed[] = [
  {
    id: 'c-sandell',
    firstName: 'Birgitta',
    lastName: 'Sandell',
    email: 'birgitta.sandell@example.com',
    phone: true,
    city: 'Lund',
    country: 'Sweden',
    picture: true,
  },
  {
    id: 'c-okonkwo',
    firstName: 'Chidi',
    lastName: 'Okonkwo',
    title: 'Purchasing',
    company: 'hotel-masen',
    email: 'chidi@masen.example',
    phone: true,
    city: 'Malmö',
    country: 'Sweden',
    picture: true,
  },
  {
    id: 'c-lumiere',
    firstName: 'Élodie',
    lastName: 'Dubois',
    title: 'Owner',
    company: 'cafe-lumiere',
    email: 'elodie@lumiere.example',
    phone: true,
    city: 'Bruxelles',
    country: 'Belgium',
    picture: true,
  },
  {
    id: 'c-noor',
    firstName: 'ليلى',
    lastName: 'المنصوري',
    title: 'Manager',
    company: 'alnoor',
    email: 'layla@alnoor.example',
    city: 'Dubai',
    country: 'United Arab Emirates',
    picture: true,
  },
  {
    id: 'c-berg',
    firstName: 'Torbjørn',
    lastName: 'Berg',
    company: 'fjellstua',
    email: 'post@fjellstua.example',
    phone: true,
    city: 'Bergen',
    country: 'Norway',
  },
  {
    id: 'c-norr',
    firstName: 'Elsa',
    lastName: 'Forsberg',
    title: 'Head barista',
    company: 'kaffehuset',
    email: 'elsa@norr.example',
    phone: true,
    city: 'Umeå',
    country: 'Sweden',
    picture: true,
  },
  {
    id: 'c-jensen',
    firstName: 'Mikkel',
    lastName: 'Jensen',
    title: 'Facility manager',
    company: 'harbour-offices',
    email: 'mj@harbour-offices.example',
    phone: true,
    city: 'København',
    country: 'Denmark',
  },
  {
    id: 'c-wei',
    firstName: 'Wei',
    lastName: 'Zhang',
    email: 'wei.zhang@example.com',
    city: 'Göteborg',
    country: 'Sweden',
    picture: true,
  },
  { id: 'c-rossi', firstName: 'Giulia', lastName: 'Rossi', email: 'giulia.rossi@example.com', phone: true },
  { id: 'c-novak', firstName: 'Pavel', email: 'pavel@example.com' },
  { id: 'c-phone-only', phone: true },
  { id: 'c-mail-only', email: 'espresso.lover@example.com' },
  { id: 'c-lead-lund', city: 'Lund', country: 'Sweden' },
  { id: 'c-lead-france', country: 'France' },
  { id: 'c-visitor' },
  {
    id: 'c-hansson',
    firstName: 'Gustav',
    lastName: 'Hansson',
    email: 'gustav@example.com',
    phone: true,
    city: 'Ystad',
    country: 'Sweden',
  },
  {
    id: 'c-ahmed',
    firstName: 'Sana',
    lastName: 'Ahmed',
    email: 'sana.ahmed@example.com',
    phone: true,
    city: 'Stockholm',
    country: 'Sweden',
    picture: true,
  },
  {
    id: 'c-miller',
    firstName: 'Joan',
    lastName: 'Miller',
    email: 'joan.miller@example.com',
    city: 'Leeds',
    country: 'United Kingdom',
  },
];

/**
 * Conversations refer to these ids through `csg` in inbox.ts, and growCompany.ts uses 'orders'.
 * Where `wholeTeam` is true the list of members is left empty; the cast gives that empty array the
 * same element type as the others.
 */
export const csgs = [
  { id: 'team', name: 'Brightwater Coffee', wholeTeam: true, members: [] as string[] },
  {
    id: 'orders',
    name: 'Orders',
    wholeTeam: false,
    members: ['agent', 'admin', 'anna-berg', 'hanna', 'nora', 'zoe', 'maja'],
  },
  {
    id: 'machines',
    name: 'Machines and service',
    wholeTeam: false,
    members: ['agent', 'tariq', 'jasmin', 'benedikt', 'leon', 'noam'],
  },
];
