/*
 * Measures how smoothly an inbox with a thousand answered customers scrolls, slowing the page down
 * only once the list is there, so that the preparation runs at full speed.
 */
import { Kalvora } from '../../browser-tests/kalvora.mts';
import { reportScrolling, slowDown } from '../browserMeasures.mts';

const kalvora = await Kalvora.start();
try {
  await kalvora.control('companyGrows', { answered: 1000 });
  const phone = await kalvora.openPhoneOf('agent');
  await phone.getByRole('tab', { name: /^Customer service/ }).click();
  await phone.getByText('My Inbox', { exact: true }).click();
  await phone.getByText('Aaron 1000').waitFor();
  await slowDown(phone);
  await reportScrolling(phone, "1,000 customers' conversations");
} finally {
  await kalvora.stop();
}
