/*
 * Plays one stretch of work across three signed-in phones at once: a colleague's call, a customer
 * who writes meanwhile, and a question to another colleague. The customer's message and the
 * suggestion come in through the instance's control calls, and everything else is done on the
 * pages. The steps build on each other, as the call stays up until the note has been answered.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Locator, Page } from 'playwright-core';
import { call, press } from './callPhones.mts';
import { Kalvora } from './kalvora.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

/**
 * Matches the beginning of the button's name. The name goes into the pattern as it is, so signs
 * with a meaning there would act as such.
 */
const row = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) });
/**
 * Gives the distance from the top of the page, so the smaller value stands higher up.
 */
const heightOf = async (shown: Locator) => (await shown.boundingBox())!.y;

test('a customer is taken on during a call, a colleague is asked in a note, and both see the answer', async () => {
  const [mateo, ingrid, anna] = await Promise.all([
    kalvora.openPhoneOf('agent'),
    kalvora.openPhoneOf('admin'),
    kalvora.openPhoneOf('anna-berg'),
  ]);
  // A menu that is open gives way to the call.
  await row(mateo, 'Cold brew launch').click({ delay: 700 });
  await mateo.getByRole('dialog').waitFor();
  await call(ingrid, 'Mateo Rivera');
  await press(mateo, 'Answer');
  await mateo.getByText('00:01').waitFor();

  const { conversation } = await kalvora.control<{ conversation: string }>('customerWrites', {
    csg: 'orders',
    name: 'Nils Holgersson',
    text: 'Do you deliver by goose?',
  });
  await kalvora.control('conversationIsSuggested', { conversation, to: 'agent' });
  const offer = mateo.getByText('Preview', { exact: true });
  await offer.waitFor();
  // The offer stays, and the header below it can be used.
  await press(mateo, 'Minimize');
  // The offer must have outlasted the minimizing of the call, or this click would find nothing.
  await offer.click();
  await press(mateo, 'Accept');
  await row(mateo, 'Nils Holgersson').click();
  const [offered, taken] = ['suggested', 'assigned'].map((what) =>
    mateo.getByText(`Mateo was ${what} to this conversation`),
  ) as [Locator, Locator];
  await taken.waitFor();
  // The suggestion came before the assignment and has to stand above it.
  assert.ok((await heightOf(offered)) < (await heightOf(taken)));

  await mateo.getByPlaceholder('Type a message').pressSequentially('Can we, @Ann');
  await row(mateo, 'Anna Berg').click();
  await press(mateo, 'Send');
  await press(mateo, 'Post as note');
  await anna.getByRole('button', { name: /Can we, / }).click();
  await anna.getByPlaceholder('Type an internal note').fill('Only by van');
  await press(anna, 'Save');
  await mateo.getByText('1 reply (1 new)').waitFor();
  await press(anna, 'Back');

  await mateo.getByText('Touch to return to call').click();
  await press(mateo, 'End call');
  await press(mateo, 'Perfect');
  await mateo.getByPlaceholder('Type a message').fill('Only by van, Nils');
  await press(mateo, 'Send');
  // Anna's page is only watched here: the answer to the customer has to reach it by itself.
  await anna.getByText('Only by van, Nils').waitFor();
});
