/*
 * Turns the generated dialogues of a year into story lines with real authors, and tells them in
 * one group. The conversation is only collected here; it reaches the database when the story ends.
 */
import { userAddress } from '../messaging/addresses.ts';
import type { Site } from '../site.ts';
import { accountId } from './seedPeople.ts';
import type { Story, StoryLine } from './story.ts';
import { events, type Talk, yearOfTalk } from './year.ts';

/**
 * The position is the digit that the dialogues use for an author, and the first person becomes the
 * group's owner.
 */
const round = ['klara', 'admin', 'rasmus', 'leon', 'magnus', 'camille', 'agent'];

export function yearBetween(site: Site, people: string[], talk: Omit<Talk, 'people'>): StoryLine[] {
  return yearOfTalk(site.now(), { ...talk, people: people.length }).map(({ person, ...line }) => ({
    author: userAddress(people[person]!),
    ...line,
  }));
}

/** A group with messages on every working day of a year. */
export function seedRound(site: Site, story: Story): void {
  const lines = yearBetween(site, round, { rhythm: 1, events });
  const members = round.map((id, index) => ({
    jid: userAddress(id),
    affiliation: index ? ('member' as const) : ('owner' as const),
  }));
  const group = { id: 'round', account_id: accountId, kind: 'group', name: 'Daily round' } as const;
  // One second before the oldest line, so that the group exists when its messages are archived.
  story.begin(lines[0]!.at - 1000, { ...group, creator: members[0]!.jid }, members);
  story.tell('round', lines);
}
