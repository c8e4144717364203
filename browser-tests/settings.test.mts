/*
 * Plays through the settings screens in real browser pages and checks where each choice must show
 * up again: after a restart, on a second phone, on an incoming call or after signing out. One
 * Kalvora instance is started before the first test and stopped after the last, so all tests here
 * share its service. openSettings walks from the Settings tab down a chain of buttons, goBack
 * leaves one screen, and readStorage turns what the browser holds into one text that patterns can
 * be matched against.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { Kalvora } from './kalvora.mts';
import { latency } from './settings.mts';

let kalvora: Kalvora;
before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

/**
 * Playwright refuses to click when several elements match, so the last match in document order is
 * taken. The exact option counts for strings only; a regular expression is matched as it is.
 */
const press = (phone: Page, name: string | RegExp) =>
  phone.getByRole('button', { name, exact: true }).last().click();
const goBack = (phone: Page) => press(phone, 'Back');

/**
 * The rows are pressed in the order given. Each click waits until its button is there, so the
 * screens between need no waits of their own.
 */
async function openSettings(phone: Page, ...rows: string[]): Promise<void> {
  await phone.getByRole('tab', { name: 'Settings' }).click();
  for (const row of rows) {
    await press(phone, row);
  }
}

/** The row that stands below its caption. */
const rowBelow = (phone: Page, caption: string) =>
  phone.getByText(caption, { exact: true }).locator('xpath=..').getByRole('button');

/** All that the browser keeps of the app, as one text. */
const readStorage = (phone: Page) =>
  phone.evaluate(async () => {
    // Spreading copies the entries of both storages into plain objects, which JSON.stringify can
    // write out.
    const kept: unknown[] = [{ ...localStorage }, { ...sessionStorage }];
    for (const { name } of await indexedDB.databases()) {
      const database = await new Promise<IDBDatabase>((resolve, reject) => {
        const request = indexedDB.open(name!);
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
      for (const store of database.objectStoreNames) {
        const entries = database.transaction(store).objectStore(store);
        // Keys are read as well as values, since a name may stand in a key alone. Both requests
        // are placed while the transaction is active. They succeed in order, so the handler of the
        // second is set, right after the first has resolved, before its own event comes.
        for (const request of [entries.getAllKeys(), entries.getAll()]) {
          kept.push(
            await new Promise((resolve) => {
              request.onsuccess = () => resolve(request.result);
            }),
          );
        }
      }
      // A connection left open could hold up the app when it deletes or upgrades this database,
      // for example while signing out.
      database.close();
    }
    // From the caches only the addresses of the stored requests are taken, not the bodies of the
    // answers.
    for (const name of await caches.keys()) {
      kept.push((await (await caches.open(name)).keys()).map(({ url }) => url));
    }
    return JSON.stringify(kept);
  });

test('what a user sets holds after a restart and on the other phone', async () => {
  const phone = await kalvora.openPhoneOf('priya');
  // The button named 3 carries the value set so far. After the change to 7, the other phone must
  // find a button named 7 on the same screen.
  await openSettings(phone, 'My settings', 'Customer service', '3');
  await phone.getByRole('radio', { name: '7' }).click();
  await goBack(phone);
  await press(phone, 'Location & language');
  await rowBelow(phone, 'Country').click();
  // Stands beside the chosen one, where the list opens: the top of the list is not drawn.
  await phone.getByRole('radio', { name: 'Suomi' }).click();
  await rowBelow(phone, 'Language').click();
  // Choosing a language loads the page anew. The wait is set up before the click, because a load
  // that finished earlier would be missed and the test would hang until its timeout.
  const started = phone.waitForEvent('load');
  await phone.getByRole('radio', { name: 'Deutsch' }).click();
  await started;
  await phone.getByText('Standort und Sprache').waitFor();

  const other = await kalvora.openPhoneOf('priya', 'wide');
  await openSettings(other, 'My settings', 'Customer service');
  await other.getByRole('button', { name: '7', exact: true }).waitFor();
  await goBack(other);
  await press(other, 'Location & language');
  // This phone still runs in English, so the choices made as Suomi and Deutsch read Finland and
  // German here.
  await rowBelow(other, 'Country').getByText('Finland').waitFor();
  await rowBelow(other, 'Language').getByText('German').waitFor();
});

test('a double tap opens one screen and leaves one', async () => {
  const phone = await kalvora.openPhoneOf('admin');
  await openSettings(phone);
  await phone.getByRole('button', { name: 'My settings' }).dblclick();
  await press(phone, 'Password');
  await phone.getByText('Change password').waitFor();
  // The way in was My settings, then Password. One step back shows My settings with its
  // Notifications button; if both taps counted, that screen would be left too and the next press
  // would find nothing.
  await phone.getByRole('button', { name: 'Back' }).dblclick();
  await press(phone, 'Notifications');
  await phone.getByRole('switch', { name: 'Notifications' }).waitFor();
});

test('what the service can not be told goes back, and the user hears of it', async () => {
  const phone = await kalvora.openPhoneOf('admin');
  await openSettings(phone, 'My settings', 'Notifications');
  // The locator includes the checked state, so it matches only while the switch is on. Waiting for
  // it again after the dialog therefore proves that the switch has gone back.
  const push = phone.getByRole('switch', { name: 'Notifications', checked: true });
  await push.waitFor();
  await kalvora.stopService();
  await push.click();
  await phone.getByRole('dialog', { name: 'Error' }).getByRole('button', { name: 'OK' }).click();
  await push.waitFor();
  // The tests that follow use the same service and need it running again.
  await kalvora.startService();
});

test('a call from outside goes where its receiver has set', async () => {
  const [ingrid, amara] = await Promise.all([kalvora.openPhoneOf('admin'), kalvora.openPhoneOf('amara')]);
  await openSettings(ingrid, 'My settings', 'Call settings', 'Incoming calls');
  await ingrid.getByRole('switch', { name: 'Connect calls as web calls' }).click();
  await press(ingrid, 'Ring all phones');
  await ingrid.getByRole('radio', { name: 'Forward calls to a user' }).click();
  await press(ingrid, 'Select user');
  await ingrid.getByRole('radio', { name: 'Amara Okafor' }).click();
  await ingrid.getByRole('button', { name: 'Amara Okafor' }).waitFor();
  // Each change shows at once and is saved in its turn.
  await ingrid.waitForTimeout(500 + 6 * latency);

  const caller = { from: '+46701740699', to: '+46846500431' };
  await kalvora.control('phoneCalls', caller);
  await amara.getByRole('button', { name: 'Answer' }).click();
  // count does not wait but takes what is there at this moment. It says something only because the
  // call has already rung and been answered on the other phone.
  assert.equal(await ingrid.getByRole('button', { name: 'Answer' }).count(), 0);
  await kalvora.control('phoneHangsUp', { number: caller.from });
});

test('a greeting is recorded on a call and played', async () => {
  const phone = await kalvora.openPhoneOf('admin');
  await openSettings(phone, 'My settings', 'Call settings', 'Voicemail', 'Voicemail greeting');
  await phone.getByText('Record new greeting message').click();
  await press(phone, 'Call me');
  await press(phone, 'Answer');
  // The call is kept up until its clock shows five seconds, so that there is something to record.
  await phone.getByText('00:05').waitFor();
  await press(phone, 'End call');
  await phone.getByText('Call ended').waitFor();
  await press(phone, 'Perfect');
  await goBack(phone);
  await press(phone, 'Voicemail');
  await press(phone, 'Voicemail greeting');
  await phone.getByText('Listen to greeting message').click();
  await phone.getByText('00:01').waitFor();
});

test('who signs out leaves nothing to whoever signs in next', async () => {
  const phone = await kalvora.openPhoneOf('amara');
  await press(phone, /^Ingrid Dahl/);
  await phone.getByPlaceholder('Type a message here').fill('Half written');
  // All is saved by then.
  await phone.reload();
  await goBack(phone);
  await phone.getByRole('tab', { name: 'People' }).click();
  await phone.getByText('Anders Holm').waitFor();
  await openSettings(phone);
  // Shows first that the draft and the user's name are really found in the storage. Without this,
  // the check after signing out would also pass if readStorage saw nothing at all.
  assert.match(await readStorage(phone), /Half written.*Amara/s);

  await press(phone, 'Log out');
  await phone.getByRole('dialog').getByText('Continue').click();
  // The storage is read only once the start screen is back.
  await phone.getByRole('button', { name: /Sign in/ }).waitFor();
  assert.doesNotMatch(await readStorage(phone), /Half written|Amara|Ingrid|\.example/);

  // The next user signs in on the same page, and so with the same browser storage.
  await kalvora.signIn(phone, 'admin');
  await phone.getByText('Amara Okafor').first().waitFor();
  // The line before waits for a name in the new user's list; a count taken earlier could be zero
  // merely because nothing was drawn yet.
  assert.equal(await phone.getByText('Half written').count(), 0);
});
