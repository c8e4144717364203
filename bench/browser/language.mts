/*
 * Compares the start of the app in Russian to its start in English, on the same slowed phone.
 * `bestStart` runs once before and once after `speakRussian` switches the language through the
 * settings. With a goal of 1.05, 420 ms against 400 ms is just met, and 430 ms is not.
 */
import type { Page } from 'playwright-core';
import { Kalvora } from '../../browser-tests/kalvora.mts';
import { keepCompiledCode, PASSES, report, slowDown, timeToDrawPage } from '../browserMeasures.mts';

const kalvora = await Kalvora.start();
try {
  const phone = await kalvora.openPhoneOf('admin');
  await slowDown(phone);
  const reference = await bestStart(phone);
  await speakRussian(phone);
  const time = await bestStart(phone);
  // Makes sure that the second series was really drawn in Russian. The group's name, which both
  // series wait for, reads the same in either language.
  await phone.getByText('Поиск', { exact: true }).first().waitFor();
  const ratio = time / reference;
  report(
    'The first screen of somebody signed in, in Russian compared to English',
    [ratio, ratio.toFixed(2)],
    1.05,
    `${time.toFixed(0)} ms to ${reference.toFixed(0)} ms`,
  );
} finally {
  await kalvora.stop();
}

async function bestStart(phone: Page): Promise<number> {
  await keepCompiledCode(phone, kalvora.address);
  const times: number[] = [];
  for (let pass = 0; pass < PASSES; pass++) {
    times.push(await timeToDrawPage(phone, kalvora.address, 'Roast log'));
  }
  return Math.min(...times);
}

async function speakRussian(phone: Page): Promise<void> {
  const press = (name: string) => phone.getByRole('button', { name, exact: true }).click();
  await phone.getByRole('tab', { name: 'Settings' }).click();
  await press('My settings');
  await press('Location & language');
  await press('English');
  // The wheel scrolls what is under the mouse, so the mouse has to be over the list of languages
  // first.
  await phone.getByRole('radio', { name: 'English' }).hover();
  const russian = phone.getByRole('radio', { name: 'Русский' });
  while (!(await russian.isVisible())) {
    await phone.mouse.wheel(0, 500);
  }
  // The choice loads the page anew. Listening begins before the click, since the event could
  // otherwise pass unheard.
  const started = phone.waitForEvent('load');
  await russian.click();
  await started;
  await press('Назад');
  await press('Назад');
  await phone.getByRole('tab', { name: /^Разговоры/ }).click();
  await phone.getByText('Roast log').waitFor();
}
