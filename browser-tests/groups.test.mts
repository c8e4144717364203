/*
 * Drives one group through its whole life on two phones at once: Mateo changes it, and Zoé's phone
 * has to follow without being reloaded. The steps build on each other, so their order is fixed.
 * Every check is a wait for something to appear or go, which fails by running out of time.
 */
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { Kalvora } from './kalvora.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

/**
 * Takes the last match in the page, because a click on a locator with several matches would throw.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();
const back = (page: Page) => press(page, 'Back');
/**
 * Finds nothing yet: the locator looks afresh at every use, so the same `inList` can be clicked
 * and later awaited as gone.
 */
const listed = (page: Page, name: RegExp) => page.getByRole('button', { name }).first();

test('a group is made, named, grows, shrinks and ends, and everybody it concerns sees it at once', async () => {
  const [mateo, zoe] = await Promise.all([kalvora.openPhoneOf('agent'), kalvora.openPhoneOf('zoe', 'wide')]);
  const name = 'Summer party, with everybody who has ever helped in the kitchen';
  const inList = listed(zoe, /^Summer party/);

  await press(mateo, 'New Conversation');
  await mateo.getByText('New chat').click();
  await mateo.getByRole('checkbox', { name: 'Amara Okafor' }).click();
  await mateo.getByRole('checkbox', { name: 'Elif Yıldız' }).click();
  await press(mateo, 'Create');
  await press(mateo, 'Details');
  await mateo.getByPlaceholder('Add a group name').fill(name);
  await mateo.keyboard.press('Enter');

  await press(mateo, /^Members/);
  await press(mateo, 'Add people');
  await mateo.getByRole('checkbox', { name: 'Zoé Marchand' }).click();
  await mateo.getByRole('textbox', { name: 'Search' }).fill('gus@example.org');
  await mateo.getByText('Invite by email').click();
  await press(mateo, 'Add');
  await listed(mateo, /gus@example.org/).waitFor();
  await inList.click();
  await press(zoe, 'Details');
  // Mateo, Amara, Elif, Zoé and the invited address make 5, so the invitation counts as a member
  // at once. Without Amara it is 4.
  await listed(zoe, /^Members 5/).waitFor();

  await press(mateo, /Amara Okafor/);
  await press(mateo, 'Remove from group');
  await listed(zoe, /^Members 4/).waitFor();
  await press(mateo, /Zoé Marchand/);
  await press(mateo, 'Remove from group');
  // Her screens of the group close, and the list has it no longer.
  await zoe.getByRole('tab', { name: /^Conversations/ }).waitFor();
  await inList.waitFor({ state: 'detached' });

  await back(mateo);
  await mateo.getByRole('switch', { name: 'Mute conversation' }).click();
  await mateo.getByRole('switch', { name: 'Mute conversation', checked: true }).waitFor();
  await press(mateo, 'Leave group');
  await press(mateo, 'Leave');
  await mateo.getByRole('tab', { name: /^Conversations/ }).waitFor();
  // A row that is absent counts as detached straight away, so the tab is awaited first.
  await listed(mateo, /^Summer party/).waitFor({ state: 'detached' });
});
