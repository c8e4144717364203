/*
 * Computes made-up address book entries from their position alone, with no state and nothing
 * random, so that a range read twice or in pieces yields the same entries. Different remainders of
 * the position decide which optional fields an entry has, so that entries with and without them
 * are mixed.
 */
import type { PhoneContact } from './phoneContacts';

const FIRST_NAMES =
  'Amelia Anton Astrid Björn Camila Carlos Chiara Dimitri Elena Emil Fatima Felix Greta Hannes Ines Ivan Jonas Julia Karin Lars Leila Linnea Lucas Maja Marco Mei Nils Nora Oskar Paula Petra Rafael Rosa Samir Sofia Stefan Tomas Vera Wei Yannis'.split(
    ' ',
  );
const LAST_NAMES =
  'Andersson Bauer Costa Dubois Eriksson Fischer Garcia Hansen Ivanova Jansen Karlsson Lindqvist Moretti Nguyen Olsen Papadakis Rossi Silva Tanaka Virtanen Weber Xu Zeller'.split(
    ' ',
  );
const COMPANIES = ['Nordlicht Logistik', 'Ferreira & Filhos', 'Blue Harbour Travel', 'Strand Bygg'];

/** The entry at this position of the made-up address book, always the same. */
export function sampleContact(index: number): PhoneContact {
  const first = FIRST_NAMES[index % FIRST_NAMES.length]!;
  // The first names repeat after 40 entries, but the last name has then moved on by 17 places
  // among 23: position 0 is Amelia Andersson, position 40 Amelia Silva. A full name recurs only
  // after 920 entries.
  const last = LAST_NAMES[(index * 5 + Math.floor(index / FIRST_NAMES.length)) % LAST_NAMES.length]!;
  // The division is whole because only multiples of 3 get here: position 3 takes the second
  // company, position 12 the first again.
  const company = index % 3 === 0 ? COMPANIES[(index / 3) % COMPANIES.length] : undefined;
  // NFD splits "ö" into "o" and a mark that the pattern drops, so "Björn" becomes "bjorn" and not
  // "bjrn".
  const mailName = `${first}.${last}`
    .normalize('NFD')
    .replace(/[^\w.]/g, '')
    .toLowerCase();
  // Position 1 yields "+46 70 1007919". From position 1137 on the sum has eight digits, of which
  // the last seven are kept.
  const number = (area: string) => `+46 ${area} ${String(1_000_000 + index * 7919).slice(-7)}`;
  return {
    identifier: `sample-${index + 1}`,
    displayName: `${first} ${last}`,
    organizationName: company,
    birthday: index % 7 === 0 ? `19${60 + (index % 40)}-0${1 + (index % 9)}-1${index % 10}` : undefined,
    phoneNumbers: [
      { label: 'mobile', value: number('70') },
      ...(company ? [{ label: 'work', value: number('8') }] : []),
    ],
    emailAddresses:
      index % 4 === 3
        ? []
        : [{ label: company ? 'work' : 'home', value: `${mailName}${index + 1}@example.com` }],
    urlAddresses: [],
    postalAddresses:
      index % 5 === 0
        ? [
            {
              label: 'home',
              value: {
                street: `Storgatan ${index + 1}`,
                postalCode: '111 22',
                city: 'Stockholm',
                country: 'Sweden',
              },
            },
          ]
        : [],
  };
}
