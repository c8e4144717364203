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
  await page.getByRole('tab', { name: /^Customer service/ }).click();
  await page.getByText('Unassigned', { exact: true }).click();
  await page.getByText('Unassigned', { exact: true }).last().hover();
  await page.mouse.wheel(0, 5000);
  await page.getByRole('button', { name: new RegExp(`^${name}`) }).click();
  await page.getByRole('button', { name: 'Details' }).click();
}

/** On the screen that lies on top: those below still hold theirs. */
const text = (page: Page, words: string) => page.getByText(words).last();

test('a customer comes back: what was said and done before, and details that every agent sees', async () => {
  await kalvora.control('customerVisits', {
    customer: 'c-sandell',
    page: 'https://brightwater.example/moving',
  });
  const mateo = await kalvora.openPhoneOf('agent');
  await openCustomer(mateo, 'Birgitta Sandell');

  await mateo.getByRole('button', { name: /^Past conversations.*4$/ }).click();
  await text(mateo, 'Done. Have a lovely holiday!').click();
  await text(mateo, 'Can I skip one delivery').waitFor();
  await back(mateo);
  await text(mateo, 'View all conversations').click();
  await text(mateo, 'Hello! I moved last week.').waitFor();
  await text(mateo, 'Done. Have a lovely holiday!').hover();
  await mateo.mouse.wheel(0, -5000);
  await text(mateo, 'Asked by phone about gift cards.').waitFor();
  await back(mateo);
  await back(mateo);

  await text(mateo, 'Recent events').click();
  await text(mateo, 'https://brightwater.example/moving').click();
  await mateo.getByRole('link', { name: 'https://brightwater.example/moving' }).waitFor();
  await back(mateo);
  await back(mateo);

  await text(mateo, 'Profile').click();
  await mateo.getByRole('button', { name: 'Edit' }).click();
  await mateo.getByRole('textbox', { name: 'City' }).fill('Ystad');
  await mateo.getByRole('button', { name: 'Company' }).click();
  await mateo.getByRole('button', { name: 'New company' }).click();
  await mateo.getByRole('textbox', { name: 'Company name' }).fill('Sandell & Daughters');
  await mateo.getByRole('button', { name: 'Country' }).click();
  await text(mateo, 'Sverige').click();
  await mateo.getByRole('button', { name: 'Country, Sverige' }).waitFor();
  await save(mateo);
  await text(mateo, 'Sandell & Daughters').click();
  await mateo.getByRole('button', { name: 'Company, Sandell & Daughters' }).waitFor();
  await save(mateo);
  await text(mateo, 'Ystad').waitFor();

  const anna = await kalvora.openPhoneOf('anna-berg', 'wide');
  await openCustomer(anna, 'Birgitta Sandell');
  await text(anna, 'Profile').click();
  await text(anna, 'Ystad').waitFor();
  await text(anna, 'Sandell & Daughters').waitFor();

  await anna.getByRole('button', { name: 'Edit' }).click();
  await anna.getByRole('button', { name: 'Company, Sandell & Daughters' }).click();
  const options = anna.getByRole('button', { name: 'Options, Sandell & Daughters' });
  await options.click();
  await anna.getByRole('dialog').getByText('Delete').click();
  await options.waitFor({ state: 'detached' });
});
