/*
 * Measures how smoothly the gallery's list of a thousand people scrolls downwards, on a page that
 * is slowed down only after its first rows are there.
 */
import { Kalvora } from '../../browser-tests/kalvora.mts';
import { reportScrolling, slowDown } from '../browserMeasures.mts';

const kalvora = await Kalvora.start();
try {
  const phone = await kalvora.openPhone();
  await phone.goto(`${kalvora.address}/ui-gallery`);
  await phone.getByRole('button', { name: '1,000 people' }).click();
  await phone.getByText('Ann Andersson').first().waitFor();
  await slowDown(phone);
  await reportScrolling(phone, '1,000 people');
} finally {
  await kalvora.stop();
}
