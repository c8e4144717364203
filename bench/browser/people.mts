/*
 * Measures the opening of 5,000 team members and 5,000 contacts, each against a plain list of as
 * many rows, and then typing into the search of the invitation. The company is enlarged and the
 * contacts are connected first, at the processor's full speed.
 */
import { Kalvora } from '../../browser-tests/kalvora.mts';
import { openPlainRows, reportOpening, reportTyping, slowDown } from '../browserMeasures.mts';

const PEOPLE = 5000;

const kalvora = await Kalvora.start();
try {
  const plain = await openPlainRows(kalvora, PEOPLE);
  await kalvora.control('companyGrows', { members: PEOPLE });
  const phone = await kalvora.openPhoneOf('admin');
  const tab = (name: RegExp) => phone.getByRole('tab', { name });
  await phone.evaluate((size) => localStorage.setItem('phoneContacts', String(size)), PEOPLE);
  await tab(/^People/).click();
  await tab(/^Contacts/).click();
  await phone.getByRole('button', { name: 'Connect Contacts' }).click();
  await phone.getByRole('progressbar').waitFor({ state: 'detached', timeout: 300_000 });
  // Leaves the People tab, so that the first measured press has something to open.
  await tab(/^Conversations/).click();

  await slowDown(plain, phone);
  await reportOpening(plain, 'From the press on the tab to 5,000 team members', {
    press: tab(/^People/),
    text: 'Aaron 1',
    leave: () => tab(/^Conversations/).click(),
    goal: 3,
  });
  // The Contacts tab is inside People, which therefore has to be open before each measured press.
  await tab(/^People/).click();
  await reportOpening(plain, 'From the press on the tab to 5,000 contacts', {
    press: tab(/^Contacts/),
    text: 'Amelia',
    async leave() {
      // A tab that was open before is still there.
      await tab(/^Conversations/).click();
      // Returns to where Contacts can be pressed again in the next pass.
      await tab(/^People/).click();
    },
    goal: 3,
  });
  await phone.getByRole('button', { name: 'Invite people to team' }).click();
  await phone.getByText('Invite from Contacts').click();
  await reportTyping(phone.getByRole('textbox', { name: 'Search' }), 'anna andersson of the harbour');
} finally {
  await kalvora.stop();
}
