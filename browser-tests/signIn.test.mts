/*
 * Signs in through the real form and checks how long a session and an unsent text last. The first
 * test follows one account over two phones, from a wrong password to a new one set by mail; the
 * second opens an invalid link in the middle of a draft. Both run against one shared instance, and
 * the tab bar with Conversations serves as the sign that somebody is signed in.
 */
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { Kalvora } from './kalvora.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

async function submit(page: Page, email: string, password: string): Promise<void> {
  await page.getByRole('textbox', { name: 'Email' }).fill(email);
  await page.getByRole('textbox', { name: 'Password' }).fill(password);
  await page.getByRole('button', { name: 'Log in' }).click();
}

/**
 * Only the beginning of the name is compared, so a tab whose name goes on after the word is found
 * too.
 */
const mainBar = (page: Page) => page.getByRole('tab', { name: /^Conversations/ });

test('a session lasts over a reload, and ends when its password is replaced by mail', async () => {
  const phone = await kalvora.openPhone();
  await phone.getByRole('button', { name: /Sign in/ }).click();
  await submit(phone, 'agent@example.com', 'wrong');
  await phone.getByText('Invalid password.').waitFor();
  await submit(phone, 'agent@example.com', 'kalvora-dev');
  await mainBar(phone).waitFor();
  await phone.reload();
  await mainBar(phone).waitFor();

  const otherPhone = await kalvora.openPhone('wide');
  await otherPhone.getByRole('button', { name: /Sign in/ }).click();
  await otherPhone.getByRole('button', { name: 'Forgot password?' }).click();
  await otherPhone.getByPlaceholder('My email address').fill('agent@example.com');
  await otherPhone.keyboard.press('Enter');
  await otherPhone.getByRole('button', { name: /via Email/ }).click();
  await otherPhone.getByText("We've sent you an email.").waitFor();
  const [mail] = await kalvora.control<{ body: string }[]>('letters', { recipient: 'agent@example.com' });
  // Takes the first stretch of the letter from "http" up to the next white space.
  const [link] = mail!.body.match(/http\S+/)!;

  const mailbox = await otherPhone.context().newPage();
  await mailbox.goto(link);
  await mailbox.getByLabel('New password').fill('a better one');
  await mailbox.getByRole('button', { name: 'Save' }).click();
  await mailbox.getByText('Your password is saved').waitFor();
  // Nothing is done on the first phone after its reload: it has to leave the session by itself
  // once the password is replaced.
  await phone.getByText('One place for your').waitFor();

  await otherPhone.getByRole('button', { name: 'Go to login' }).click();
  // The old password must now be refused, with the same message as a wrong one, before the new one
  // is tried.
  await submit(otherPhone, 'agent@example.com', 'kalvora-dev');
  await otherPhone.getByText('Invalid password.').waitFor();
  await submit(otherPhone, 'agent@example.com', 'a better one');
  await mainBar(otherPhone).waitFor();
});

test('a forged sign-in link costs nobody a word, and going back closes its message alone', async () => {
  const phone = await kalvora.openPhoneOf('zoe');
  await phone.getByText('Customer care').click();
  const field = phone.getByRole('textbox');
  await field.fill('Half written');
  // This loads the app anew, so the draft can only come back if it was kept outside the page's
  // memory.
  await phone.goto(`${kalvora.address}/sso/forged`);
  const message = phone.getByRole('dialog').getByText('This link is no longer valid.');
  await message.waitFor();
  await phone.goBack();
  await message.waitFor({ state: 'detached' });
  await phone.getByText('Half written').waitFor();
  // The first step back closed the message and left the conversation open; only this second one
  // leads to the list.
  await phone.goBack();
  await mainBar(phone).waitFor();
});
