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
  const [mateo, ingrid] = (await openPhones(kalvora, 'agent', 'admin')) as [Page, Page];
  await ingrid.getByRole('button', { name: /^Amara Okafor/ }).click();
  await ingrid.getByPlaceholder('Type a message here').fill('Half a');
  await call(mateo, 'Ingrid Dahl');
  await press(ingrid, 'Answer');
  await mateo.getByText('00:01').waitFor();
  await Promise.all([expectSound(mateo, true), expectSound(ingrid, true)]);

  const mute = mateo.getByRole('switch', { name: 'Mute' });
  await mute.click();
  await Promise.all([expectSound(mateo, true), expectSound(ingrid, false)]);
  await mute.click();

  await press(mateo, 'Hold');
  const bar = mateo.getByText('Touch to return to call');
  await bar.waitFor();
  await expectSound(mateo, false);
  await bar.click();
  await Promise.all([expectSound(mateo, true), expectSound(ingrid, true)]);

  await press(mateo, 'End call');
  await Promise.all([mateo, ingrid].map((phone) => phone.getByText('Call ended').waitFor()));
  assert.deepEqual(await Promise.all([openDevices(mateo), openDevices(ingrid)]), [[], []]);
});

test('a call whose other side or service has vanished ends, and leaves nothing open', async () => {
  const [mateo, ingrid] = (await openPhones(kalvora, 'agent', 'admin')) as [Page, Page];
  const talk = async () => {
    await press(mateo, 'Call');
    await mateo.getByText('Free Internet call').click();
    await press(ingrid, 'Answer');
    await mateo.getByText('00:01').waitFor();
  };
  const isOver = async (phone: Page) => {
    await phone.getByText(/^(Call ended|The call ended)/).waitFor({ timeout: 60_000 });
    assert.deepEqual(await openDevices(phone), []);
    await press(phone, 'Perfect');
  };
  await mateo.getByRole('button', { name: /^Ingrid Dahl/ }).click();
  await talk();
  await kalvora.stopService();
  await Promise.all([isOver(mateo), isOver(ingrid)]);
  await kalvora.startService();
  // Unless the app is quicker.
  await Promise.allSettled(
    [mateo, ingrid].map((phone) => phone.getByText('tap here').click({ timeout: 2000 })),
  );
  await ingrid.getByRole('button', { name: /^Mateo Rivera/ }).waitFor();
  await talk();
  await ingrid.close();
  await isOver(mateo);
});
