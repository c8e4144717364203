/*
 * Uses the app without a mouse and checks where the focus is and what the live region announces.
 * `goTo` walks with the Tab key as a user would, `pressEnter` builds on it, and `isAt` waits for
 * focus that the app itself has to move. `listen` collects announcements from the moment it is
 * called, so it has to come before whatever should be heard.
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

/**
 * `exact` counts for plain strings alone; a regular expression matches as it is written.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const heading = (page: Page, name: string) => page.getByRole('heading', { name, exact: true });

/** Waits until it has the focus. */
async function isAt(item: Locator): Promise<void> {
  await item.waitFor();
  const element = await item.elementHandle();
  // Compares with the very element that was found a line earlier. If the app replaced it by a new
  // one meanwhile, this would wait in vain.
  await item.page().waitForFunction((one) => one === document.activeElement, element);
}

/** As somebody without a mouse comes to it. */
async function goTo(item: Locator): Promise<void> {
  // Looks before each step, so an item that has the focus already costs no key press. Otherwise up
  // to 40 presses are made.
  for (let step = 0; step < 40; step++) {
    // `evaluateAll` doesn't wait: while the item isn't there, the list is empty and the walk goes
    // on. With several matches, the focus on any one of them will do.
    if (await item.evaluateAll((found) => found.includes(document.activeElement as HTMLElement))) {
      return;
    }
    await item.page().keyboard.press('Tab');
  }
  assert.fail(`No way leads to ${item}`);
}

async function pressEnter(item: Locator): Promise<void> {
  await goTo(item);
  await item.page().keyboard.press('Enter');
}

/** What a screen reader is given to say from now on, apart from what has the focus. */
async function listen(page: Page): Promise<() => Promise<string[]>> {
  const said: string[] = [];
  // Carries each text from the page to the array here. A page takes a name like "tell" once, so a
  // second `listen` on the same page would throw.
  await page.exposeFunction('tell', (text: string) => said.push(text));
  await page.evaluate(() => {
    const { tell } = window as unknown as { tell(text: string | null): void };
    // Notices elements that are put directly into the live region, and reads their label rather
    // than their text. A change inside a line that is already there goes unheard.
    new MutationObserver((changes) => {
      for (const line of changes.flatMap(({ addedNodes }) => [...addedNodes] as HTMLElement[])) {
        tell(line.getAttribute('aria-label'));
      }
    }).observe(document.querySelector('[aria-live]')!, { childList: true });
  });
  // Hands over what was said and empties the array, so the next call returns just what came after.
  return async () => said.splice(0);
}

test('keys alone lead through the app: each screen begins at its title, and going back leads to where one was', async () => {
  const phone = await kalvora.openPhone();
  await pressEnter(button(phone, /Sign in/));
  await isAt(heading(phone, 'Log In'));
  await goTo(phone.getByRole('textbox', { name: 'Email' }));
  // Goes to whatever has the focus, which is why `goTo` comes first.
  await phone.keyboard.type('agent@example.com');
  await goTo(phone.getByRole('textbox', { name: 'Password' }));
  await phone.keyboard.type('kalvora-dev');
  await phone.keyboard.press('Enter');

  const chat = button(phone, /^Roast log/);
  await chat.waitFor();
  assert.equal(await phone.title(), 'Conversations – Kalvora');
  await pressEnter(chat);
  await isAt(heading(phone, 'Roast log'));
  assert.equal(await phone.title(), 'Roast log – Kalvora');

  const call = button(phone, 'Call');
  await pressEnter(call);
  const dialog = phone.getByRole('dialog');
  await dialog.waitFor();
  await phone.keyboard.press('Escape');
  await dialog.waitFor({ state: 'detached' });
  await isAt(call);
  // One step on and one back have to end at the same button: the focus must really stand there in
  // the order of the page.
  await phone.keyboard.press('Tab');
  await phone.keyboard.press('Shift+Tab');
  await isAt(call);

  await pressEnter(button(phone, 'Details'));
  await pressEnter(button(phone, 'Back'));
  // Going back puts the focus on the button that led away, here "Details" and after the next step
  // the chat in the list.
  await isAt(button(phone, 'Details'));
  await pressEnter(button(phone, 'Back'));
  await isAt(chat);
  assert.equal(await phone.title(), 'Conversations – Kalvora');

  // The return key presses whatever has the focus, and a tab keeps it.
  const settings = phone.getByRole('tab', { name: 'Settings' });
  await pressEnter(settings);
  await heading(phone, 'Settings').waitFor();
  await isAt(settings);
  await pressEnter(button(phone, 'My settings'));
  await pressEnter(button(phone, 'Notifications'));
  await pressEnter(button(phone, /In-app/));
  const sound = phone.getByRole('switch').first();
  // The switch may stand either way at first, so the test waits for the opposite: if it was on,
  // for one that is off.
  const isOn = await sound.isChecked();
  await pressEnter(sound);
  await phone.getByRole('switch', { checked: !isOn }).waitFor();
});

test('whoever calls or is called hears how the call stands', async () => {
  const [mateo, ingrid] = await Promise.all([kalvora.openPhoneOf('agent'), kalvora.openPhoneOf('admin')]);
  const [heardByMateo, heardByIngrid] = [await listen(mateo), await listen(ingrid)];
  await pressEnter(button(ingrid, /^Mateo Rivera/));
  await pressEnter(button(ingrid, 'Call'));
  await pressEnter(button(ingrid, /Free Internet call/));
  await isAt(heading(mateo, 'Ingrid Dahl'));
  await pressEnter(button(mateo, 'Decline'));
  // The last announcement comes with this text, so what was heard is compared after it.
  await ingrid.getByText('No answer').waitFor();
  await isAt(heading(ingrid, 'Mateo Rivera'));
  // The whole list has to match, in order and without repetition, down to the two dots of the
  // first line and the three of the second.
  assert.deepEqual(await heardByIngrid(), ['Calling..', 'Ringing...', 'No answer']);
  assert.equal((await heardByMateo())[0], 'is calling you');
});

test('a banner stays as long as somebody is on it with their keyboard', async () => {
  const phone = await kalvora.openPhoneOf('agent');
  const heard = await listen(phone);
  const writer = await kalvora.openPhoneOf('amara');
  await pressEnter(button(writer, /^Mateo Rivera/));
  await goTo(writer.getByPlaceholder('Type a message'));
  // Mateo has another chat open, so the message has to come as a banner. The writer's field keeps
  // its focus meanwhile, as each page has its own.
  await pressEnter(button(phone, /^Roast log/));
  await writer.keyboard.type('Are you there?');
  await pressEnter(button(writer, 'Send'));

  const banner = button(phone, /Are you there\?/);
  await banner.waitFor();
  assert.deepEqual(await heard(), ['Amara Okafor, Are you there?']);
  await goTo(banner);
  // A long wait with the focus on the banner, which must not take it away. Stepping off it then
  // lets it go.
  await phone.waitForTimeout(7000);
  await isAt(banner);
  await phone.keyboard.press('Shift+Tab');
  await banner.waitFor({ state: 'detached' });
});
