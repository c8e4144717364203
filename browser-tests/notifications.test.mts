/*
 * Follows news to a phone that is looking elsewhere: as a banner over another screen, as a push
 * that starts the app, and as a count on the Notifications tab. One page writes or the control
 * interface posts, and another page has to react. Most steps therefore wait on a different page
 * than the one that acted, and what is looked for is told apart by its text.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { Kalvora } from './kalvora.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

/**
 * Matches the beginning of the name, because a tab may carry a count after it.
 */
const openTab = (phone: Page, name: string) =>
  phone.getByRole('tab', { name: new RegExp(`^${name}`) }).click();

async function write(phone: Page, text: string): Promise<void> {
  await phone.getByPlaceholder('Type a message here').fill(text);
  await phone.getByRole('button', { name: 'Send' }).click();
}

test('a message shows over another screen, and leads to itself; a swipe puts it away', async () => {
  const [mateo, ingrid] = await Promise.all([
    kalvora.openPhoneOf('agent'),
    kalvora.openPhoneOf('admin', 'wide'),
  ]);
  // Away from the conversation, so that the message has to show as a banner.
  await openTab(mateo, 'People');
  await ingrid.getByRole('button', { name: /^Mateo Rivera/ }).click();
  await write(ingrid, 'Are the bags here?');
  const banner = (text: string) => mateo.getByRole('button', { name: `Ingrid Dahl ${text}` });
  await banner('Are the bags here?').waitFor();

  await write(ingrid, 'The large ones?');
  await banner('The large ones?').waitFor();
  // `count` doesn't wait, so it is asked once the new banner is there: that one has to replace the
  // old one, not join it.
  assert.equal(await banner('Are the bags here?').count(), 0);
  const { x, y, width, height } = (await banner('The large ones?').boundingBox())!;
  // Waits until the banner takes touches.
  await banner('The large ones?').hover({ position: { x: width / 3, y: height / 2 } });
  // The swipe runs from a third of the banner's width to its right edge. With a width of 360 that
  // is from 120 to 360, in 8 moves of 30 pixels, so the page sees a drag and not one jump.
  await mateo.mouse.down();
  await mateo.mouse.move(x + width, y + height / 2, { steps: 8 });
  await mateo.mouse.up();
  await banner('The large ones?').waitFor({ state: 'detached', timeout: 2000 });
  // The swipe must not count as a press, which would have opened the conversation.
  assert.equal(await mateo.getByPlaceholder('Type a message here').count(), 0);

  await write(ingrid, 'And the labels?');
  await banner('And the labels?').click();
  await mateo.getByPlaceholder('Type a message here').waitFor();
  await mateo.getByText('And the labels?').waitFor();

  // Where people are searched for, the field stays free, and those who are found first.
  await mateo.getByRole('button', { name: 'Back', exact: true }).click();
  await mateo.getByRole('button', { name: 'New Conversation' }).click();
  await mateo.getByText('New chat', { exact: true }).click();
  await write(ingrid, 'And the cups?');
  await banner('And the cups?').waitFor();
  // The short time limits matter: the field and the person found have to take the press soon,
  // while the banner has just come.
  await mateo.getByRole('textbox', { name: 'Search' }).fill('Johanna', { timeout: 2000 });
  await mateo.getByText('Johanna Ek').click({ timeout: 2000 });

  // It can be pressed while somebody writes, and leads back to what is written.
  await mateo.getByRole('textbox', { name: 'Search' }).fill('Anna');
  await write(ingrid, 'And the pots?');
  await banner('And the pots?').click();
  await mateo.getByPlaceholder('Type a message here').waitFor();
  await mateo.getByRole('button', { name: 'Back', exact: true }).click();
  // The search still stands at "Anna", which finds Johanna too, as her name ends in it.
  await mateo.getByText('Johanna Ek').waitFor();
});

test('a tapped push starts the app at its message, however much was written since', async () => {
  const [amara, ingrid] = await Promise.all([kalvora.openPhoneOf('amara'), kalvora.openPhoneOf('admin')]);
  // Leaves the app, so that the message has to reach her as a push.
  await amara.goto('about:blank');
  await ingrid.getByRole('button', { name: /^Amara Okafor/ }).click();
  await write(ingrid, 'This one matters');
  let push: { body: string } | undefined;
  // The push may be sent a moment after the message, so the letters are asked for again until one
  // contains the text.
  while (!push) {
    const letters = await kalvora.control<{ body: string }[]>('letters');
    push = letters.find(({ body }) => body.includes('This one matters'));
  }
  // Puts 40 later messages on top, so that showing the newest ones wouldn't be enough. None of
  // them contains the text that is looked for.
  for (let number = 1; number <= 40; number++) {
    await write(ingrid, `This one doesn't (${number})`);
  }
  // The body of the letter is JSON; its fields are passed on as the push that arrives, marked as
  // tapped.
  await kalvora.control('pushArrives', { user: 'amara', ...JSON.parse(push.body), isTapped: true });
  // The address names no conversation, so the app has to find its way by the tapped push alone.
  await amara.goto(kalvora.address);
  await amara.getByText('This one matters').waitFor();
  assert.ok(await amara.getByText('This one matters').isVisible());
});

test('notices that are read on one phone are read on the other', async () => {
  const [phone, other] = await Promise.all([
    kalvora.openPhoneOf('agent'),
    kalvora.openPhoneOf('agent', 'wide'),
  ]);
  await kalvora.control('noticeIsPosted', {
    user: 'agent',
    subject: 'Closed on Monday',
    body: 'Have a rest',
  });
  // Waits until the new notice is counted, or the count could be found gone before it had ever
  // come.
  await phone.getByRole('tab', { name: /^Notifications.*3/ }).waitFor();
  await openTab(other, 'Notifications');
  // The exact name means that no count is left, although it was the other phone that opened the
  // tab.
  await phone.getByRole('tab', { name: 'Notifications', exact: true }).waitFor();
  await other.getByText('Closed on Monday').click();
  await other.getByRole('dialog').getByText('Have a rest').waitFor();
});
