import { PRESENCE_STATUS } from '../../app/appConstants';
import type { Member } from '../../people/members/Member';

export const LONG_TEXT =
  'Donaudampfschifffahrtsgesellschaftskapitän with everything else that somebody might want to write into a line';
export const RIGHT_TO_LEFT = 'عبد الرحمن بن محمد الأنصاري';
export const EMOJI = '👩‍🚒 Fiona 🔥';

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

/** Somebody whom only the gallery knows. */
export function samplePerson(number: number, name?: string): Member {
  const names = `${firstNames[number % 10]} ${lastNames[Math.floor(number / 10) % 10]}`;
  return {
    jid: `${number}@gallery.example`,
    avatar: `gallery-${number}`,
    name: name ?? names,
    presenceStatus: statuses[number % 3],
  } as Member;
}

export const manyPeople = Array.from({ length: 1000 }, (_, number) => samplePerson(number)).sort(
  (one, other) => one.name.localeCompare(other.name),
);
