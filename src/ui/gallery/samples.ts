/*
 * Supplies the galleries with fixed data: strings that strain a layout, an inline picture, and
 * made-up people derived from a number, so that the same number gives the same name, jid and
 * status each time.
 */
import { PRESENCE_STATUS } from '../../app/appConstants';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';

export const LONG_TEXT =
  'Donaudampfschifffahrtsgesellschaftskapitän with everything else that somebody might want to write into a line';
export const RIGHT_TO_LEFT = 'عبد الرحمن بن محمد الأنصاري';
export const EMOJI = '👩‍🚒 Fiona 🔥';
/**
 * The encoding escapes the # of the fill colours, which would otherwise start a URL fragment and
 * cut the image short.
 */
export const SAMPLE_PICTURE = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="400" height="400" viewBox="0 0 8 8"><path fill="#FFCA7D" d="M0 0h8v8H0z"/><circle cx="4" cy="3" r="1.6" fill="#24232B"/><path d="M1 8a3 3 0 0 1 6 0z" fill="#24232B"/></svg>',
)}`;

const firstNames = [
  'Ann',
  'Björn',
  'Chloé',
  'Dmitri',
  'Elif',
  'Fatima',
  'Giorgos',
  'Hanna',
  'Ibrahim',
  'Julia',
];
const lastNames = [
  'Andersson',
  'Baker',
  'Costa',
  'Dubois',
  'Eriksen',
  'Fischer',
  'García',
  'Huang',
  'Ivanova',
  'Jones',
];
const statuses = Object.values(PRESENCE_STATUS);

/** A made-up person. */
export function samplePerson(number: number, name?: string): ConversationPerson {
  // The last digit picks the first name and the tens digit the last name: 12 gives firstNames[2]
  // and lastNames[1], "Chloé Baker". Names repeat after 100 numbers, so 112 has the same one.
  const names = `${firstNames[number % 10]} ${lastNames[Math.floor(number / 10) % 10]}`;
  return {
    jid: `${number}@gallery.example`,
    avatar: `gallery-${number}`,
    name: name ?? names,
    presenceStatus: statuses[number % 3],
  } as ConversationPerson;
}

/**
 * Sorted once, at import. With 100 names for 1000 numbers each name comes up ten times, but the
 * jid differs, so the list can use it as its key.
 */
export const manyPeople = Array.from({ length: 1000 }, (_, number) => samplePerson(number)).sort(
  (one, other) => one.name.localeCompare(other.name),
);
