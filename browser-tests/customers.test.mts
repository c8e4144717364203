/*
 * One long test follows a returning customer through the agents' screens. The first agent reads
 * the past conversations and events, then changes the profile and creates a company on the way. A
 * second agent then opens the same customer and must find the saved details. Screens are stacked,
 * so every step deeper needs its own way back, and text looks for the topmost match.
 */
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { Kalvora } from './kalvora.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

const back = (page: Page) => page.getByRole('button', { name: 'Back' }).click();
const save = (page: Page) => page.getByRole('button', { name: 'Save' }).click();

/** Opens what is known of the customer who has written. */
async function openCustomer(page: Page, name: string): Promise<void> {
  // Only the start of the tab's name is fixed, so something may follow it.
  await page.getByRole('tab', { name: /^Customer service/ }).click();
  await page.getByText('Unassigned', { exact: true }).click();
  // Puts the pointer over the list that was just opened, since the wheel scrolls what is beneath
  // it. The customer's row may be far down.
  await page.getByText('Unassigned', { exact: true }).last().hover();
  await page.mouse.wheel(0, 5000);
  await page.getByRole('button', { name: new RegExp(`^${name}`) }).click();
  await page.getByRole('button', { name: 'Details' }).click();
}

/** On the screen that lies on top: those below still hold theirs. */
const text = (page: Page, words: string) => page.getByText(words).last();

test('a customer comes back: what was said and done before, and details that every agent sees', async () => {
  // Has to come first: this visit is what the agent later finds among the recent events.
  await kalvora.control('customerVisits', {
    customer: 'c-sandell',
    page: 'https://brightwater.example/moving',
  });
  const hanna = await kalvora.openPhoneOf('hanna');
  await openCustomer(hanna, 'Birgitta Sandell');

  await hanna.getByRole('button', { name: /^Past conversations.*4$/ }).click();
  await text(hanna, 'Done. Have a lovely holiday!').click();
  await text(hanna, 'Can I skip one delivery').waitFor();
  await back(hanna);
  await text(hanna, 'View all conversations').click();
  await text(hanna, 'Hello! I moved last week.').waitFor();
  // The pointer must rest on the history before the wheel can go up to its older part.
  await text(hanna, 'Done. Have a lovely holiday!').hover();
  await hanna.mouse.wheel(0, -5000);
  await text(hanna, 'Asked by phone about gift cards.').waitFor();
  // Two steps back, first out of the whole history and then out of the list of past conversations.
  await back(hanna);
  await back(hanna);

  await text(hanna, 'Recent events').click();
  await text(hanna, 'https://brightwater.example/moving').click();
  await hanna.getByRole('link', { name: 'https://brightwater.example/moving' }).waitFor();
  await back(hanna);
  await back(hanna);

  await text(hanna, 'Profile').click();
  await hanna.getByRole('button', { name: 'Edit' }).click();
  await hanna.getByRole('textbox', { name: 'City' }).fill('Ystad');
  await hanna.getByRole('button', { name: 'Company' }).click();
  // The company is made from within the unsaved profile, and its country from within the company.
  // The first save keeps the company, which must then be chosen, and the second keeps the profile.
  await hanna.getByRole('button', { name: 'New company' }).click();
  await hanna.getByRole('textbox', { name: 'Company name' }).fill('Sandell & Daughters');
  await hanna.getByRole('button', { name: 'Country' }).click();
  await text(hanna, 'Argentina').click();
  // The choice must have arrived in the form before it is saved.
  await hanna.getByRole('button', { name: 'Country, Argentina' }).waitFor();
  await save(hanna);
  await text(hanna, 'Sandell & Daughters').click();
  await hanna.getByRole('button', { name: 'Company, Sandell & Daughters' }).waitFor();
  await save(hanna);
  await text(hanna, 'Ystad').waitFor();

  // Opened only after the saving, so what this phone shows has come by way of the service.
  const anna = await kalvora.openPhoneOf('anna-berg', 'wide');
  await openCustomer(anna, 'Birgitta Sandell');
  await text(anna, 'Profile').click();
  await text(anna, 'Ystad').waitFor();
  await text(anna, 'Sandell & Daughters').waitFor();

  await anna.getByRole('button', { name: 'Edit' }).click();
  // The picker is opened just to delete the company. The profile is not saved again, and the
  // vanished options button is the proof.
  await anna.getByRole('button', { name: 'Company, Sandell & Daughters' }).click();
  const options = anna.getByRole('button', { name: 'Options, Sandell & Daughters' });
  await options.click();
  await anna.getByRole('dialog').getByText('Delete').click();
  await options.waitFor({ state: 'detached' });
});
