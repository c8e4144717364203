/*
 * These tests watch the list of conversations: its order, what a long press does to a row, its
 * place while things change, and how new chats and subtopics appear in it. Mostly one phone or
 * kalvora.control causes something and another phone has to show it. Rows are found by patterns on
 * their whole name, which holds the last message as well. Many waits are for something to vanish,
 * and they mean something only after the list is known to be loaded.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Locator, Page } from 'playwright-core';
import { Kalvora } from './kalvora.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

/** A conversation of the list, by how its row begins. A banner may begin so, too, and comes after it. */
const row = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name}`) }).first();

/** Chooses what a long press offers. */
async function choose(page: Page, pressed: Locator, option: string): Promise<void> {
  // Held for 700 ms, so that it counts as a long press and does not open the conversation.
  await pressed.click({ delay: 700 });
  // Looked for inside the dialog only, as the same word may stand elsewhere on the screen.
  await page.getByRole('dialog').getByText(option, { exact: true }).click();
}

async function write(page: Page, text: string): Promise<void> {
  await page.getByPlaceholder('Type a message here').fill(text);
  await page.getByRole('button', { name: 'Send' }).click();
}

test('the list follows what happens, and lets conversations be muted and put away', async () => {
  const mateo = await kalvora.openPhoneOf('agent');
  const amara = await kalvora.openPhoneOf('amara', 'wide');
  await row(amara, 'Mateo Rivera').click();
  await write(amara, 'The kettle is on');
  await row(mateo, 'Amara Okafor.*The kettle is on').waitFor();
  // Rows are told from other buttons by their time of day, so the first of them is the top of the
  // list. The conversation just written in must have moved there.
  const rows = mateo.getByRole('button', { name: /[AP]M/ });
  assert.match(await rows.first().innerText(), /^Amara Okafor/);

  // The keyboard has a key for it.
  await row(mateo, 'Cold brew launch').press('Shift+F10');
  await mateo.getByRole('dialog').getByText('Mute', { exact: true }).click();
  // That this option is offered at all proves that muting has worked.
  await choose(mateo, row(mateo, 'Cold brew launch'), 'Unmute');

  await choose(mateo, row(mateo, 'Amara Okafor'), 'Archive');
  await mateo.getByText('Conversation archived').waitFor();
  await row(mateo, 'Amara Okafor').waitFor({ state: 'detached' });
  await mateo.reload();
  // Another row has to be there first. An empty list that is still loading would pass the next
  // check, too.
  await row(mateo, 'Cold brew launch').waitFor();
  await row(mateo, 'Amara Okafor').waitFor({ state: 'detached' });
});

test('the list stays where it was scrolled to, whatever comes and however the connection is', async () => {
  const mateo = await kalvora.openPhoneOf('agent');
  await row(mateo, 'Cold brew launch').waitFor();
  // The wheel turns whatever lies under the pointer, so the pointer must be over the list.
  await mateo.mouse.move(180, 400);
  while (!(await row(mateo, 'Recipes').isVisible())) {
    await mateo.mouse.wheel(0, 1500);
    await mateo.waitForTimeout(200);
  }
  await mateo.waitForTimeout(500);
  const topOf = async (shown: Locator) => (await shown.boundingBox())!.y;
  // Places are measured from this button, not from the window, so a shift of the whole screen
  // cancels out.
  const header = mateo.getByRole('button', { name: 'New Conversation' });
  // A banner that stays moves the whole screen.
  const getPlace = async () =>
    Math.round(((await topOf(row(mateo, 'Recipes'))) - (await topOf(header))) / 10);
  // Counted in tens of points: distances of 408 and 412 both give 41, so a tiny shift passes.
  const place = await getPlace();

  await row(mateo, 'Priya Raman').waitFor();
  await kalvora.control('smsArrives', { from: '+46701740638', to: 'agent', text: 'Hello' });
  // The row goes out of the rendered part when its new message takes it up the list. Only then has
  // the change happened that could have moved the rest.
  await row(mateo, 'Priya Raman').waitFor({ state: 'detached' });
  assert.equal(await getPlace(), place);

  await mateo.context().setOffline(true);
  // The page must know that it is offline before the next message is sent, or it might still
  // receive it live.
  await mateo.getByText('Your connection has been lost').waitFor();
  await kalvora.control('smsArrives', { from: '+46701740630', to: 'agent', text: 'Hello' });
  await mateo.context().setOffline(false);
  // Of this message only the list that is loaded anew can tell.
  await row(mateo, 'Leon Fischer').waitFor({ state: 'detached' });
  // Measured only when the notice has gone and the screen has settled.
  await mateo.getByText('Your connection has been successfully restored').waitFor({ state: 'detached' });
  assert.equal(await getPlace(), place);
});

test('a chat, and a group with somebody invited by mail, in which a message gets a subtopic', async () => {
  const mateo = await kalvora.openPhoneOf('agent');
  const openNewChat = async () => {
    await mateo.getByRole('button', { name: 'New Conversation' }).click();
    await mateo.getByText('New chat').click();
  };
  const create = mateo.getByRole('button', { name: 'Create' });
  const search = mateo.getByRole('textbox', { name: 'Search' });

  await openNewChat();
  await search.fill('yusuf');
  await mateo.getByRole('checkbox', { name: 'Yusuf Demir' }).click();
  await create.click();
  await write(mateo, 'Welcome back');
  await mateo.goBack();
  // The list marks the last message as one's own.
  await row(mateo, 'Yusuf Demir.*You: Welcome back').waitFor();

  await openNewChat();
  for (const name of ['Amara Okafor', 'Anders Holm', 'Anna Berg']) {
    await mateo.getByRole('checkbox', { name }).click();
  }
  // Takes this person out of the choice again. The names checked on the other phone show that he
  // is not in the group.
  await mateo.getByRole('button', { name: 'Anders Holm' }).click();
  await search.fill('eve@cafe.example');
  await mateo.getByText('Invite by email').click();
  await create.click();
  await write(mateo, 'Shall we taste on Friday?');
  // The invitation is looked up by its recipient, and the word in its body tells it from other
  // mail.
  const [letter] = await kalvora.control<{ body: string }[]>('letters', { recipient: 'eve@cafe.example' });
  assert.match(letter!.body, /conversation_invitation/);

  const amara = await kalvora.openPhoneOf('amara', 'wide');
  // The leading ".*" undoes the anchor that row puts in front, so the group is found by its last
  // message, whatever it is called.
  const group = row(amara, '.*Mateo Rivera: Shall we taste on Friday');
  // With the m flag one whole line must be exactly these names, so a member too many fails as
  // well.
  assert.match(await group.innerText(), /^Mateo, Amara, Anna, eve@cafe.example$/m);
  await group.click();
  await choose(amara, amara.getByText('Shall we taste on Friday?', { exact: true }), 'Reply');
  await amara.getByPlaceholder('Reply to thread').fill('At ten, I bring the cups');
  await amara.getByRole('button', { name: 'Save' }).click();
  // The other phone gets into the subtopic by its count of replies, and answers there to prove
  // that both are in the same one.
  await mateo.getByText('1 reply').click();
  await mateo.getByText('At ten, I bring the cups').waitFor();
  await mateo.getByPlaceholder('Reply to thread').fill('I bring the milk');
  await mateo.getByRole('button', { name: 'Save' }).click();
  await amara.getByText('I bring the milk').waitFor();
});
