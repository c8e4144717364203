/*
 * Three browser tests take phone calls through their screens, from the first ring to the rating
 * afterwards. They share one Kalvora, started before the first test and stopped after the last,
 * and every test opens phones of its own. The buttons are worked with press and call, while
 * kalvora.control lets outside numbers ring and tells what they hear. Who is connected with whom
 * is mostly proved by expectSound, so the tests mute people on purpose to give silence a meaning.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { call, expectSound, openPhones, press } from './callPhones.mts';
import { Kalvora } from './kalvora.mts';

const ingridsNumber = '+46846500431';
const customersPhone = '+46701740691';
const neighboursPhone = '+46701740692';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

async function openNewCall(phone: Page): Promise<void> {
  await press(phone, 'New Conversation');
  await phone.getByText('New call', { exact: true }).click();
}

test('a second call is held, swapped, transferred to a colleague and sent to voicemail', async () => {
  // The pages come in the order of the names, whichever phone opens first, so the names on both
  // sides have to be kept in step.
  const [ingrid, amara, mateo] = (await openPhones(kalvora, 'admin', 'amara', 'agent')) as [Page, Page, Page];
  await call(amara, 'Ingrid Dahl');
  await press(ingrid, 'Answer');
  // By this the two callers can be told apart.
  const mute = amara.getByRole('switch', { name: 'Mute' });
  await mute.click();
  await expectSound(ingrid, false);
  await kalvora.control('phoneCalls', { from: customersPhone, to: ingridsNumber });
  await press(ingrid, 'Hold call and answer');
  // The colleague on the other line is muted, so sound can come only from the customer.
  await expectSound(ingrid, true);

  await press(ingrid, '1 call on hold');
  await ingrid.getByRole('button', { name: /^Amara Okafor/ }).click();
  // Silence is the proof here: the swap has led back to the muted caller.
  await expectSound(ingrid, false);

  // The button is pressed twice under one name, first to open the choice of colleagues and then,
  // with one chosen, to confirm it.
  await press(ingrid, 'Transfer');
  await ingrid.getByRole('radio', { name: 'Mateo Rivera' }).click();
  await press(ingrid, 'Transfer');
  await press(mateo, 'Answer');
  // Without this the colleague who takes the call over would hear nothing, and the next check
  // would fail.
  await mute.click();
  await Promise.all([expectSound(amara, true), expectSound(mateo, true)]);

  // The handed-on call is rated first. The customer's call is still there behind the bar, and has
  // to sound again.
  await press(ingrid, 'Perfect');
  await ingrid.getByText('Touch to return to call').click();
  await expectSound(ingrid, true);

  await kalvora.control('phoneCalls', { from: neighboursPhone, to: ingridsNumber });
  await press(ingrid, 'Send to voicemail');
  await ingrid.getByRole('button', { name: 'End call' }).waitFor();
  await expectSound(ingrid, true);
  // The caller who was turned away must hear something. The check is for any loudness above zero,
  // not for certain words.
  const { loudness } = await kalvora.control<{ loudness: number }>('phoneHears', { number: neighboursPhone });
  assert.ok(loudness > 0);

  // Whoever has handed somebody on can call them again, and disturbs nobody.
  await press(ingrid, 'End call');
  await press(ingrid, 'Perfect');
  // The called person is talking already, so her phone offers to hold that talk. Hanging up before
  // she answers must leave it as it was, heard on both sides.
  await call(ingrid, 'Amara Okafor');
  await amara.getByRole('button', { name: 'Hold call and answer' }).waitFor();
  await press(ingrid, 'End call');
  await amara.getByRole('heading', { name: 'Mateo Rivera' }).waitFor();
  await Promise.all([expectSound(amara, true), expectSound(mateo, true)]);
});

test('a number is dialled with its price, recorded, rated, and then among the recent calls', async () => {
  const [ingrid] = (await openPhones(kalvora, 'admin')) as [Page];
  await openNewCall(ingrid);
  await press(ingrid, 'Keypad');
  // The long press enters the plus: the digits typed afterwards have none, yet the recent call is
  // looked for as +46701740123.
  await ingrid.getByRole('button', { name: '0', exact: true }).click({ delay: 700 });
  for (const digit of '46701740123') {
    await press(ingrid, digit);
  }
  // The price has to stand there before the call is placed.
  await ingrid.getByText('€0.014/min', { exact: true }).waitFor();
  await press(ingrid, 'Call');
  await ingrid.getByRole('button', { name: /Internet call \+ local call/ }).click();
  await ingrid.getByText('00:01').waitFor();
  await expectSound(ingrid, true);
  await press(ingrid, 'Record');
  await press(ingrid, 'End call');
  await press(ingrid, 'Not Perfect');
  await ingrid.getByText('There was an echo or noise').click();
  await press(ingrid, 'Submit');

  await openNewCall(ingrid);
  await ingrid.getByText('Recent Calls').waitFor();
  await press(ingrid, 'New call, +46701740123');
  await ingrid.getByText('Internet call + local call €0.014/min').waitFor();
});

test('three meet in a conference, where each hears the two others', async () => {
  const [ingrid, mateo, amara] = (await openPhones(kalvora, 'admin', 'agent', 'amara')) as [Page, Page, Page];
  await openNewCall(ingrid);
  await press(ingrid, 'New group call');
  for (const name of ['Mateo', 'Amara']) {
    // Each search replaces the former one, so the first person must stay chosen while the list
    // shows the second.
    await ingrid.getByRole('textbox', { name: 'Search', exact: true }).fill(name);
    await ingrid.getByRole('checkbox', { name: new RegExp(name) }).click();
  }
  await press(ingrid, 'Create');
  await Promise.all([press(mateo, 'Answer'), press(amara, 'Answer')]);
  await Promise.all([ingrid, mateo, amara].map((phone) => expectSound(phone, true)));

  // Alone with the one who is not muted, and then with nobody.
  await press(ingrid, 'Mute, Mateo Rivera');
  await expectSound(ingrid, true);
  await press(ingrid, 'Mute, Amara Okafor');
  await expectSound(ingrid, false);
  // The same button takes the muting back. Now only the other of the two is heard, so both have
  // been heard alone.
  await press(ingrid, 'Mute, Mateo Rivera');
  await expectSound(ingrid, true);

  await press(ingrid, 'Join info');
  await ingrid.getByText(/^Copy/).click();
  // The join info is read from the clipboard, and four digits in a row are enough to pass.
  assert.match(await ingrid.evaluate(() => navigator.clipboard.readText()), /\d{4}/);

  await press(amara, 'End call');
  // The button belongs to a participant, so its disappearance tells that the conference has
  // noticed who left.
  await ingrid.getByRole('button', { name: 'Mute, Amara Okafor' }).waitFor({ state: 'detached' });
});
