/*
 * Two tests follow a call between two phones, one that ends as it should and one that is cut off.
 * Sound is measured on each side to tell muting from holding, and openDevices must come back empty
 * at the end, which means that no captured track is still live. The second test first stops the
 * service and then closes a page, in this order, because a closed page can take no further call.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { call, expectSound, openDevices, openPhones, press } from './callPhones.mts';
import { Kalvora } from './kalvora.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

test('two people talk, mute, wait for each other, and leave nothing open', async () => {
  const [amara, ingrid] = (await openPhones(kalvora, 'amara', 'admin')) as [Page, Page];
  // The called person is in the middle of a draft elsewhere, so the call must be answerable from
  // there.
  await ingrid.getByRole('button', { name: /^Mateo Rivera/ }).click();
  await ingrid.getByPlaceholder('Type a message here').fill('Half a');
  await call(amara, 'Ingrid Dahl');
  await press(ingrid, 'Answer');
  await amara.getByText('00:01').waitFor();
  await Promise.all([expectSound(amara, true), expectSound(ingrid, true)]);

  const mute = amara.getByRole('switch', { name: 'Mute' });
  await mute.click();
  // Muting works one way: whoever is muted still hears the other.
  await Promise.all([expectSound(amara, true), expectSound(ingrid, false)]);
  await mute.click();

  await press(amara, 'Hold');
  const bar = amara.getByText('Touch to return to call');
  await bar.waitFor();
  await expectSound(amara, false);
  // Returning to the call also ends the hold, with no other button pressed.
  await bar.click();
  await Promise.all([expectSound(amara, true), expectSound(ingrid, true)]);

  await press(amara, 'End call');
  // Both screens must have ended before the devices are counted, or a microphone might still be
  // closing.
  await Promise.all([amara, ingrid].map((phone) => phone.getByText('Call ended').waitFor()));
  assert.deepEqual(await Promise.all([openDevices(amara), openDevices(ingrid)]), [[], []]);
});

test('a call whose other side or service has vanished ends, and leaves nothing open', async () => {
  const [amara, ingrid] = (await openPhones(kalvora, 'amara', 'admin')) as [Page, Page];
  // Calls from the conversation that is already open, so its row has to be clicked once before the
  // first use.
  const talk = async () => {
    await press(amara, 'Call');
    await amara.getByText('Free Internet call').click();
    await press(ingrid, 'Answer');
    await amara.getByText('00:01').waitFor();
  };
  // Nobody hangs up here, so the app gets up to a minute to notice. The rating is then put away to
  // make room for the next call.
  const isOver = async (phone: Page) => {
    await phone.getByText(/^(Call ended|The call ended)/).waitFor({ timeout: 60_000 });
    assert.deepEqual(await openDevices(phone), []);
    await press(phone, 'Perfect');
  };
  await amara.getByRole('button', { name: /^Ingrid Dahl/ }).click();
  await talk();
  await kalvora.stopService();
  await Promise.all([isOver(amara), isOver(ingrid)]);
  await kalvora.startService();
  // Unless the app is quicker.
  await Promise.allSettled(
    [amara, ingrid].map((phone) => phone.getByText('tap here').click({ timeout: 2000 })),
  );
  await ingrid.getByRole('button', { name: /^Amara Okafor/ }).waitFor();
  await talk();
  // One side disappears without ending the call, and only the phone that is left can be asked.
  await ingrid.close();
  await isOver(amara);
});
