/*
 * Takes new people into the app in two ways: by the sign-up form with a number to prove, and by an
 * invitation to a conversation. What would reach them by SMS or mail is fetched from the running
 * instance through lastLetterTo, and the code or link in it is then used in the browser. The
 * reloads in between check that an interrupted sign-up goes on where it stood.
 */
import { after, before, test } from 'node:test';
import { CoreClient } from 'core-client';
import { Kalvora } from './kalvora.mts';
import { servicePort } from './settings.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

/**
 * Serves phone numbers and mail addresses alike. It takes the first letter in the list, and fails
 * with a type error when there is none.
 */
async function lastLetterTo(recipient: string): Promise<string> {
  const [letter] = await kalvora.control<{ body: string }[]>('letters', { recipient });
  return letter!.body;
}

test('a new user proves a number, names the company and is among the conversations, also after a reload', async () => {
  const phone = await kalvora.openPhone();
  const field = (name: string) => phone.getByRole('textbox', { name });
  await phone.getByRole('button', { name: 'Create account' }).click();
  await field('First name').fill('Mia');
  await phone.reload();
  await field('First name').fill('Mia');
  await field('Last name').fill('Holm');
  await field('Email').fill('mia@example.org');
  await field('Password').fill('secret-1');
  await field('Password').press('Enter');

  await phone.getByRole('button', { name: 'Sweden' }).click();
  // Typed in capitals to show that the search takes no notice of case.
  await field('Search').fill('NORW');
  await phone.getByText('Norway').click();
  await field('mobile number').fill('40 12 34 56');
  await phone.getByRole('button', { name: 'Done' }).click();

  await phone.getByText('We sent you an SMS').waitFor();
  // Norway's prefix 47 and the typed "40 12 34 56" make up +4740123456, the recipient asked for
  // here. The pin is the first run of six digits in the text.
  const [pin] = (await lastLetterTo('+4740123456')).match(/\d{6}/)!;
  await phone.keyboard.type(pin);
  await phone.keyboard.press('Enter');

  await phone.getByText('What is the name of your company?').waitFor();
  await phone.reload();
  await field('My company').fill('Holm & Co');
  await field('My company').press('Enter');
  const mainBar = phone.getByRole('tab', { name: /^Conversations/ });
  await mainBar.waitFor();
  await phone.reload();
  await mainBar.waitFor();
});

test('a link brings an invited guest into the conversation, and an old one leads on', async () => {
  // The host needs no page: the invitation is sent by a client that talks to the service's port
  // directly.
  const host = new CoreClient({
    client_id: 'kalvora-ios',
    secret: '',
    CORE_ENV: `http://127.0.0.1:${servicePort}`,
  });
  await host.Auth.login('agent@example.com', 'kalvora-dev');
  await host.InviteService.sendConversationInvite({
    jid: 'books@rooms.kalvora.example',
    invitee_list: [{ first_name: '', last_name: '', invitee_email: 'gus@example.org' }],
  });
  // Only the part from "conversation_invitation" to the next white space is kept, and is then
  // opened under the address of the site being tested.
  const [path] = (await lastLetterTo('gus@example.org')).match(/conversation_invitation\S+/)!;

  const phone = await kalvora.openPhone('wide');
  await phone.goto(`${kalvora.address}/${path}`);
  await phone.getByPlaceholder('First name').fill('Gus');
  await phone.getByRole('button', { name: 'Join conversation' }).click();
  await phone.getByText('Book club').waitFor();

  // The guest is signed in by now, so after the message about the old link the list with the
  // joined conversation must come back.
  await phone.goto(`${kalvora.address}/conversation_invitation/old`);
  await phone.getByText('This invitation is not valid, or no longer.').waitFor();
  await phone.getByRole('button', { name: 'OK', exact: true }).click();
  await phone.getByText('Book club').waitFor();
});
