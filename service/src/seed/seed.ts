/*
 * Runs the seeding steps in the order of their dependencies. People come first, since the chats
 * look up a phone number. The story takes in conversations and lines until `end` is called; labels
 * and read marks follow because they work on rows that have to be there.
 */
import { userAddress } from '../messaging/addresses.ts';
import { settleMergeViews } from '../messaging/mergeViews.ts';
import type { Site } from '../site.ts';
import { markMostlyRead } from './reading.ts';
import { seedChats } from './seedChats.ts';
import { seedGroups, seedPages } from './seedGroups.ts';
import { seedInbox } from './seedInbox.ts';
import { seedLabels } from './seedLabels.ts';
import { seedNotices } from './seedNotices.ts';
import { renewDevPassword, seedCustomers, seedTeam } from './seedPeople.ts';
import { seedTelephony } from './seedTelephony.ts';
import { seedRound } from './seedYear.ts';
import { Story } from './story.ts';

/** Fills an empty database with the sample company, whose accounts always have the password of the settings. */
export function seed(site: Site): void {
  // A single account counts as seeded: nothing is added then, and only passwords are renewed.
  if (site.db.one('SELECT 1 FROM accounts')) {
    renewDevPassword(site);
    return;
  }
  site.db.atomically(() => {
    seedTeam(site);
    seedTelephony(site);
    seedCustomers(site);
    const story = new Story(site);
    seedChats(site, story);
    seedGroups(site, story);
    seedRound(site, story);
    seedInbox(site, story);
    seedNotices(site, story);
    story.end();
    seedLabels(site);
    settleMergeViews(site, userAddress('agent'));
    seedPages(site);
    markMostlyRead(site);
  });
}
