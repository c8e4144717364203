/*
 * Sends attachments from one phone to another in the browser and checks what arrives, then checks
 * that failed uploads are reported and leave the typed text alone. One Kalvora instance is started
 * for both tests and stopped after them. Where a click opens a chooser, a page or a download, the
 * wait for that event is paired with the click.
 */
import assert from 'node:assert/strict';
import { Buffer } from 'node:buffer';
import { readFile } from 'node:fs/promises';
import { after, before, test } from 'node:test';
import type { Locator, Page } from 'playwright-core';
import { Kalvora } from './kalvora.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

async function openChatWith(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: new RegExp(`^${name}`) }).click();
  await page.getByPlaceholder('Type a message here').waitFor();
}

async function pick(page: Page, by: string, name: string, content: string | Buffer): Promise<void> {
  // The wait has to be set up before the click, or the chooser could open unnoticed; the array
  // starts both in that order.
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(page, by).click()]);
  await chooser.setFiles({ name, mimeType: '', buffer: Buffer.from(content) });
}

/** The page that a tap opens. */
async function opened(page: Page, pressed: Locator): Promise<Page> {
  const [other] = await Promise.all([page.context().waitForEvent('page'), pressed.click()]);
  return other;
}

test('a photo, a file and a voice message reach the other one', async () => {
  const [mateo, amara] = await Promise.all([
    kalvora.openPhoneOf('agent'),
    kalvora.openPhoneOf('amara', 'wide'),
  ]);
  await openChatWith(mateo, 'Amara Okafor');
  await openChatWith(amara, 'Mateo Rivera');

  await button(mateo, 'Photos').click();
  const photo = await mateo.screenshot();
  await pick(mateo, 'Choose Photo', 'Our shop.png', photo);
  await button(mateo, 'Choose Photo').waitFor({ state: 'detached' });
  const picture = await opened(amara, amara.getByRole('link', { name: 'Our shop.png' }));
  // Decoding waits until the image is loaded and rejects if it is broken; naturalWidth is in the
  // picture's own pixels, not the size it is shown at.
  const width = await picture.locator('img').evaluate(async (image: HTMLImageElement) => {
    await image.decode();
    return image.naturalWidth;
  });
  assert.equal(width, 750);

  // The space and the bare percent sign in the name would come out wrong if an address were
  // encoded or decoded carelessly on the way.
  await pick(mateo, 'File', 'Prices 100%.txt', 'Espresso 3');
  const file = amara.getByText('Prices 100%.txt');
  const [download] = await Promise.all([amara.waitForEvent('download'), file.click()]);
  assert.equal(await readFile(await download.path(), 'utf8'), 'Espresso 3');

  await button(mateo, 'Voice message').click();
  // Lets the recording run until it shows two seconds; the range checked at the end leaves room
  // for the time that clicks take.
  await mateo.getByText('00:02').waitFor();
  await button(mateo, 'Send').click();
  const voice = await opened(amara, amara.getByText(/^voice_\d+\.mp4$/));
  const length = await voice.locator('video').evaluate(async (player: HTMLVideoElement) => {
    await player.play();
    return player.duration;
  });
  assert.ok(length > 1.5 && length < 5, `${length} s`);
});

test('files that can not be sent say so, and the text that is being written stays', async () => {
  const mateo = await kalvora.openPhoneOf('agent');
  await openChatWith(mateo, 'Amara Okafor');
  await mateo.getByPlaceholder('Type a message here').fill('See the');
  // These 10,485,760 bytes are exactly 10 MiB, so the limit itself is already refused.
  await pick(mateo, 'File', 'film.mov', Buffer.alloc(10 * 1024 * 1024));
  await mateo.getByText('Uploaded file film.mov exceeds the limit of 10MB').waitFor();
  await button(mateo, 'OK').click();

  // Deleted as soon as it is picked.
  await mateo.evaluate(() => {
    const { createObjectURL } = URL;
    // Each address is withdrawn before the app gets it, so reading the file through it fails. The
    // change lasts until the page is reloaded.
    URL.createObjectURL = (file) => {
      const address = createObjectURL(file);
      URL.revokeObjectURL(address);
      return address;
    };
  });
  await pick(mateo, 'File', 'gone.txt', 'x');
  await mateo.getByText('There is no such file').waitFor();
  await button(mateo, 'OK').click();

  // After this the text can only come from what the app has kept, not from the old page's field.
  await mateo.reload();
  assert.equal(await mateo.getByPlaceholder('Type a message here').inputValue(), 'See the');
});
