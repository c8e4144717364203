/*
 * Checks the building blocks of the interface in the browser: focus, names, sizes, positions and
 * pictures. Most tests work on the gallery page that openGallery loads, while the one about titles
 * walks through the real screens of a signed-in user. Measurements are made inside the page and
 * come back as plain values or texts, so that a failed comparison names the control or heading at
 * fault.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Locator, Page } from 'playwright-core';
import { Kalvora } from './kalvora.mts';

const PICTURES = 'https://pictures.kalvora.example/**';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

async function openGallery(phone?: Page): Promise<Page> {
  // Without a phone given, a new one is opened on which nobody has signed in.
  phone ??= await kalvora.openPhone();
  await phone.goto(`${kalvora.address}/ui-gallery`);
  await phone.getByText('PlatformTouchable').waitFor();
  return phone;
}

test('dialogs and sheets hold the focus, close in every way and give the focus back', async () => {
  const phone = await openGallery();
  const dialog = phone.getByRole('dialog');
  // The keys are read out in the failure message, next to the name of the dialog.
  const ways = {
    Escape: () => phone.keyboard.press('Escape'),
    'a press beside it': async () => {
      // As soon as somebody can have seen the dialog.
      await phone.waitForTimeout(250);
      // A point close to the upper edge of the page, which the dialogs leave free.
      await phone.mouse.click(180, 10);
    },
  };
  for (const name of ['question', 'notice', 'sheet', 'action sheet']) {
    for (const [way, close] of Object.entries(ways)) {
      const opener = phone.getByRole('button', { name: `Show: ${name}`, exact: true });
      // The opener is focused and pressed by keyboard, so it is certain which element held the
      // focus before and must get it back.
      await opener.focus();
      await phone.keyboard.press('Enter');
      await dialog.waitFor();
      for (let step = 0; step < 8; step++) {
        await phone.keyboard.press('Tab');
        // The focus must be inside after every single step. With fewer than eight stops in a
        // dialog, it has to come round to the first again rather than move on to the page behind.
        assert.ok(await dialog.evaluate((element) => element.contains(document.activeElement)), name);
      }
      await close();
      await dialog.waitFor({ state: 'detached' });
      // Looked at only after the dialog has gone, and compared with the very element that opened
      // it.
      assert.ok(await opener.evaluate((element) => element === document.activeElement), `${name}, ${way}`);
    }
  }
});

test('every control has a name, a place among the tab stops and room for a finger', async () => {
  const phone = await openGallery();
  const faults = await phone.evaluate(() => {
    const controls = document.querySelectorAll<HTMLElement>(
      'button, a, input, [role=radio], [role=switch], [role=tab]',
    );
    // Left out are buttons within buttons, whatever is inert or lies within something inert, and
    // controls that the Tab key passes over.
    const reached = [...controls].filter(
      (control) => !control.closest('button button, [inert]') && control.tabIndex >= 0,
    );
    return reached.flatMap((control) => {
      const name = control.getAttribute('aria-label') || control.textContent;
      const wider = control.firstElementChild?.getBoundingClientRect();
      const { width, height } = control.getBoundingClientRect();
      // Width and height must each reach 44 pixels, on the control itself or on its first child,
      // which may reach beyond it. A button of 24 by 24 with a first child of 44 by 44 fits; with
      // a child of 44 by 30 it does not.
      const fits = Math.max(width, wider?.width ?? 0) >= 44 && Math.max(height, wider?.height ?? 0) >= 44;
      // A control in order adds nothing to the list. One without a name is reported by its markup
      // instead.
      return name && fits ? [] : [`${name || control.outerHTML}: ${width} by ${height}`];
    });
  });
  assert.deepEqual(faults, []);
});

/** Where something stands once its screen has come in. */
async function restingPlace(item: Locator): Promise<string> {
  // Waits for the running animations that play once. An animation that is cancelled rejects its
  // promise, which allSettled accepts as an end like any other.
  await item.evaluate(({ ownerDocument }) =>
    Promise.allSettled(
      ownerDocument
        .getAnimations()
        // A spinner never ends.
        .filter(({ effect }) => effect?.getTiming().iterations === 1)
        .map(({ finished }) => finished),
    ),
  );
  const { x, y } = (await item.boundingBox())!;
  return `${x}, ${y}`;
}

test('large titles stand at one place, so that none jumps when the screen changes', async () => {
  const phone = await kalvora.openPhoneOf('agent');
  // Each entry holds the role and name of what is pressed and the heading that must then show,
  // which can differ: the tab Customer service leads to Inboxes.
  const way = [
    ['tab', 'Notifications', 'Notifications'],
    ['tab', 'Customer service', 'Inboxes'],
    ['button', 'My Inbox', 'My Inbox'],
    ['tab', 'Settings', 'Settings'],
    ['button', 'Free credit', 'Free credit'],
  ] as const;
  const places = [];
  for (const [role, name, heading] of way) {
    await phone.getByRole(role, { name: new RegExp(`^${name}`) }).click();
    const title = phone.getByRole('heading', { name: heading, exact: true });
    places.push(`${heading} at ${await restingPlace(title)}`);
  }
  // All places are compared together at the end, so one failure shows every title that is out of
  // line.
  assert.deepEqual(
    places,
    way.map(([, , heading]) => `${heading} at 16, 72`),
  );
});

test('a tab shows its page, and those out of sight keep out of the focus', async () => {
  const phone = await openGallery();
  // Finds the inert elements around a text: none for the page in view, one for a page that is out
  // of sight.
  const pageOf = (text: string) => phone.getByText(text).locator('xpath=ancestor::*[@inert]');
  await phone.getByRole('tab', { name: 'Groups' }).focus();
  await phone.keyboard.press('Space');
  await phone.getByText('Groups alone').waitFor();
  assert.equal(await pageOf('Groups alone').count(), 0);
  assert.equal(await pageOf('All conversations').count(), 1);
});

test('an avatar is replaced, and shown without the network after a restart', async () => {
  // With nobody signed in, a start forgets all pictures.
  const phone = await openGallery(await kalvora.openPhoneOf('zoe'));
  const avatars = phone.getByRole('button', { name: 'Replace the first' }).locator('xpath=..');
  // Draws the whole picture into a single pixel and returns its red, green and blue, without the
  // opacity. A picture filled with #00f gives "0,0,255".
  const color = () =>
    avatars.locator('img').evaluate((picture: HTMLImageElement) => {
      const canvas = document.createElement('canvas').getContext('2d')!;
      canvas.drawImage(picture, 0, 0, 1, 1);
      return [...canvas.getImageData(0, 0, 1, 1).data].slice(0, 3).join();
    });
  const drawing = (fill: string) =>
    `<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><path fill="${fill}" d="M0 0h9v9H0z"/></svg>`;
  // Stands in for the picture server: blue by default, red for addresses with "replaced", and 404
  // for those with "missing". The header is there because scripts may read pictures of another
  // origin only with such a permission.
  await phone.context().route(PICTURES, (route) =>
    route.fulfill({
      status: route.request().url().includes('missing') ? 404 : 200,
      contentType: 'image/svg+xml',
      headers: { 'Access-Control-Allow-Origin': '*' },
      body: drawing(route.request().url().includes('replaced') ? '#f00' : '#00f'),
    }),
  );
  await phone.reload();
  await avatars.locator('img').waitFor();
  assert.equal(await color(), '0,0,255');
  // The avatar whose picture is missing falls back to a letter.
  assert.equal(await avatars.getByText('M', { exact: true }).count(), 1);

  const former = await avatars.locator('img').getAttribute('src');
  await phone.getByRole('button', { name: 'Replace the first' }).click();
  // The picture with the former address has to go first; otherwise the colour could still be read
  // from the old one.
  await avatars.locator(`img[src="${former}"]`).waitFor({ state: 'detached' });
  await avatars.locator('img').waitFor();
  assert.equal(await color(), '255,0,0');

  await phone.context().unroute(PICTURES);
  // From here on each request for a picture fails, so the red one shown after the reload can only
  // come from what the browser has kept.
  await phone.context().route(PICTURES, (route) => route.abort());
  await phone.reload();
  await avatars.locator('img').waitFor();
  assert.equal(await color(), '255,0,0');
});
