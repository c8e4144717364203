import type { Site } from '../site.ts';
import { markMostlyRead } from './reading.ts';
import { seedChats } from './seed-chats.ts';
import { seedGroups, seedPages } from './seed-groups.ts';
import { seedInbox } from './seed-inbox.ts';
import { seedCustomers, seedTeam } from './seed-people.ts';
import { Story } from './story.ts';

/** Gives an empty database the company that the app is developed and shown with. */
export function seed(site: Site): void {
  if (site.db.one('SELECT 1 FROM accounts')) return;
  site.db.atomically(() => {
    seedTeam(site);
    seedCustomers(site);
    const story = new Story(site);
    seedChats(site, story);
    seedGroups(site, story);
    seedInbox(site, story);
    story.end();
    seedPages(site);
    markMostlyRead(site);
  });
}
