/*
 * Takes people through proving who they are: a colleague adds a phone number, and a newcomer joins
 * by an invitation. What would be sent by SMS or mail is read back from the service's letters,
 * looked up by recipient, and the code or link in it is used on the phone. Each test ends on a
 * colleague's screen, where the result has to show.
 */
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { Kalvora } from './kalvora.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

/**
 * Where several buttons fit, the last in the page is pressed; a click on all of them would throw.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click();
const openTab = (page: Page, name: RegExp) => page.getByRole('tab', { name }).click();

test('a phone with a label of its own is proved by its code, and colleagues see it', async () => {
  const amara = await kalvora.openPhoneOf('amara');
  await openTab(amara, /^People/);
  await press(amara, /^Amara Okafor/);
  await press(amara, 'Edit');
  await press(amara, 'Add Phone');
  // The person may have other numbers, so the last field is taken, the one just added.
  await amara.getByPlaceholder('Add phone').last().fill('070-174 06 91');
  // The label is part of the button's name, and a new number starts out as "Home".
  await press(amara, 'Phone label Home');
  await press(amara, 'Add custom label');
  await amara.getByPlaceholder('Add custom label').fill('Roastery');
  await amara.keyboard.press('Enter');
  // Leaves the choice of labels; the number and its label are kept with "Save".
  await press(amara, 'Back');
  await press(amara, 'Save');

  await press(amara, 'Verify');
  await amara.getByText('We sent you an SMS').waitFor();
  // The number is looked up in international form: 070-174 06 91 loses its first 0 and gains +46,
  // which makes +46701740691.
  const letters = await kalvora.control<{ body: string }[]>('letters', { recipient: '+46701740691' });
  // Takes the first six digits in a row from the message. No field is chosen before typing, so the
  // one for the code must have the focus by itself.
  await amara.keyboard.type(letters[0]!.body.match(/\d{6}/)![0]);
  await amara.keyboard.press('Enter');
  await amara.getByText('Your phone number is verified').waitFor();
  await press(amara, 'Close');
  await amara.getByRole('button', { name: 'Verify' }).waitFor({ state: 'detached' });

  const mateo = await kalvora.openPhoneOf('agent', 'wide');
  await openTab(mateo, /^People/);
  await press(mateo, /^Amara Okafor/);
  await mateo.getByText('Roastery').waitFor();
});

test('whoever an admin invites by mail signs up into the team, and is missing no longer', async () => {
  const ingrid = await kalvora.openPhoneOf('admin');
  await openTab(ingrid, /^People/);
  await press(ingrid, 'Invite people to team');
  await ingrid.getByText('Invite by Email').click();
  // While the menu fades out it still takes what is pressed.
  await ingrid.getByText('Invite by Email').waitFor({ state: 'detached' });
  await ingrid.getByPlaceholder('add an email address').fill('aaron@example.org');
  await press(ingrid, 'Invite');
  await ingrid.getByRole('button', { name: /aaron@example.org.*Invited/ }).waitFor();

  // Asked for after the list says "Invited", so the letter has been written by then.
  const [letter] = await kalvora.control<{ body: string }[]>('letters', { recipient: 'aaron@example.org' });
  const aaron = await kalvora.openPhone('wide');
  // The link runs up to the next blank or line break. A letter without one leads to the app's own
  // first page.
  await aaron.goto(letter!.body.match(/http\S+/)?.[0] ?? kalvora.address);
  await press(aaron, 'Create account');
  // The keys are the names of the fields as a screen reader would give them, and are filled in
  // this order.
  const answers = {
    'First name': 'Aaron',
    'Last name': 'Ek',
    Email: 'aaron@example.org',
    Password: 'secret-1',
  };
  for (const [name, answer] of Object.entries(answers)) {
    await aaron.getByRole('textbox', { name }).fill(answer);
  }
  await aaron.keyboard.press('Enter');
  // Typed without the country's prefix and the leading 0; the SMS is then looked for under
  // +46701740692, so the screen has to add the prefix.
  await aaron.getByRole('textbox', { name: 'mobile number' }).fill('701740692');
  await press(aaron, 'Done');
  await aaron.getByText('We sent you an SMS').waitFor();
  const [sms] = await kalvora.control<{ body: string }[]>('letters', { recipient: '+46701740692' });
  await aaron.keyboard.type(sms!.body.match(/\d{6}/)![0]);
  await aaron.keyboard.press('Enter');
  await aaron.getByRole('tab', { name: /^Conversations/ }).waitFor();

  // Ingrid leaves the list and comes back before she looks for him, so it needn't change while it
  // is open.
  await openTab(ingrid, /^Conversations/);
  await openTab(ingrid, /^People/);
  await press(ingrid, /^Aaron Ek/);
  await ingrid.getByText('aaron@example.org').waitFor();
});
