/*
 * Plays customer service from both ends: the control interface lets customers write and offers
 * arise, while agents handle them in the browser. Each conversation is followed through the lists,
 * where its row appears, moves or goes as somebody takes, accepts or closes it. Both tests use the
 * same service, so the second begins with what the first has left there.
 */
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { Kalvora } from './kalvora.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

/** A customer's conversation in an inbox, which also says over what it has come to whom: "CHAT TO ORDERS". */
const row = (page: Page, name: string) =>
  page.getByRole('button', { name: new RegExp(`^${name}.* TO `, 's') });
const messageField = (page: Page) => page.getByPlaceholder('Type a message');
const back = (page: Page) => page.getByRole('button', { name: 'Back' }).click();

/**
 * Begins where the tab bar can be pressed, so a conversation or an inbox that is open has to be
 * left first.
 */
async function openInbox(page: Page, inbox: 'My Inbox' | 'Unassigned'): Promise<void> {
  await page.getByRole('tab', { name: /^Customer service/ }).click();
  await page.getByText(inbox, { exact: true }).click();
}

/**
 * Writes to "orders" unless the message names another `csg`, since its own fields are spread last.
 * The ids that come back let a test go on with the same customer or act on the conversation.
 */
const customerWrites = (message: object) =>
  kalvora.control<{ conversation: string; customer: string }>('customerWrites', {
    csg: 'orders',
    ...message,
  });

/** Chooses what a long press offers. */
async function choose(page: Page, name: string, option: string): Promise<void> {
  // The button is held for 700 milliseconds, which makes it a long press; a plain click would open
  // the conversation.
  await row(page, name).click({ delay: 700 });
  await page.getByRole('dialog').getByText(option, { exact: true }).click();
}

test('a customer writes, one of two agents takes it, asks a colleague, answers, labels and closes', async () => {
  const mateo = await kalvora.openPhoneOf('agent');
  const anna = await kalvora.openPhoneOf('anna-berg', 'wide');
  // Both lists are open before the customer writes, so the new row has to reach them live.
  await Promise.all([mateo, anna].map((page) => openInbox(page, 'Unassigned')));
  const { conversation, customer } = await customerWrites({
    name: 'Nils Holgersson',
    text: 'Do you deliver by goose?',
  });
  for (const page of [mateo, anna]) {
    // The newest stand last.
    await page.getByText('Unassigned', { exact: true }).last().hover();
    // The wheel turns whatever is under the mouse, hence the hover before it. 5000 pixels are
    // meant to pass the end of the list.
    await page.mouse.wheel(0, 5000);
    await row(page, 'Nils Holgersson').waitFor({ timeout: 2000 });
  }

  await row(mateo, 'Nils Holgersson').click();
  await messageField(mateo).fill('Only by van, Nils');
  await mateo.getByRole('button', { name: 'Send' }).click();
  // Mateo's answer makes the conversation his, so it has to leave the unassigned ones on Anna's
  // phone too.
  await row(anna, 'Nils Holgersson').waitFor({ state: 'detached' });

  // Typed key by key, unlike with `fill`, so that the field sees the "@" and the letters after it
  // come in one by one and can offer Anna.
  await messageField(mateo).pressSequentially('Can we, @Ann');
  await mateo.getByRole('button', { name: 'Anna Berg' }).click();
  await mateo.getByRole('button', { name: 'Send' }).click();
  await mateo.getByRole('button', { name: 'Post as note' }).click();
  // Its field keeps the text for a moment longer.
  await mateo
    .getByText(/Can we, .*Anna Berg/)
    .and(mateo.locator(':not(textarea)'))
    .waitFor();

  // With the customer's id instead of a name, this goes on with the same person. It also gives the
  // proposed answer a question to follow.
  await customerWrites({ customer, text: 'Why not?' });
  await kalvora.control('answersAreProposed', { conversation, answers: ['Geese are not insured'] });
  await mateo.getByText('Geese are not insured').click();
  await mateo.getByText('Geese are not insured').last().waitFor();

  // The first step leaves the conversation, the second the inbox.
  await back(mateo);
  await back(mateo);
  await openInbox(mateo, 'My Inbox');
  await choose(mateo, 'Nils Holgersson', 'Labels');
  await mateo.getByRole('checkbox', { name: 'Delivery' }).click();
  // Waits until the label is set before the dialog is closed.
  await mateo.getByRole('checkbox', { name: 'Delivery', checked: true }).waitFor();
  await mateo.getByRole('button', { name: 'Close' }).click();

  await row(mateo, 'Nils Holgersson').click();
  await mateo.getByRole('button', { name: 'Options' }).click();
  await mateo.getByRole('dialog').getByText('Close', { exact: true }).click();
  await row(mateo, 'Nils Holgersson').waitFor({ state: 'detached' });
});

test('an offer is accepted, and another one let pass', async () => {
  const mateo = await kalvora.openPhoneOf('agent');
  await openInbox(mateo, 'My Inbox');
  await row(mateo, 'Elsa Forsberg').click();
  await mateo.getByRole('button', { name: 'Accept' }).click();
  // Accepting leads back to the list, so the row is pressed once more; now there has to be a field
  // to write in.
  await row(mateo, 'Elsa Forsberg').click();
  await messageField(mateo).waitFor();
  await back(mateo);

  const { conversation } = await customerWrites({
    name: 'Akka Kebnekaise',
    text: 'Anybody there?',
    type: 'one-to-one',
  });
  // The offer stands for 2 seconds and nobody answers it. The row has to be there first, then the
  // notice that time is up, and once that is closed the row has to go.
  await kalvora.control('conversationIsSuggested', { conversation, to: 'agent', seconds: 2 });
  await row(mateo, 'Akka Kebnekaise').waitFor();
  await mateo.getByText('Suggestion timed out').waitFor();
  await mateo.getByRole('dialog').getByText('Close', { exact: true }).click();
  await row(mateo, 'Akka Kebnekaise').waitFor({ state: 'detached' });
});
