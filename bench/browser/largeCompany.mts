import type { Page } from 'playwright-core';
import { Kalvora } from '../../browser-tests/kalvora.mts';
import { report, slowDown, timeToDrawPage, timeToScroll } from '../browserMeasures.mts';

/** Each with the sample company's 1, and what it is counted in. */
const goals = {
  'From the first byte to the stored conversations, after scrolling through them': [1.5, 'ms'],
  'The longest standstill of such a start': [1.5, 'ms'],
  'Scrolling through “Unassigned”': [1.5, 'ms'],
  'Data for one page of search results': [3, 'kB'],
} as const;

/** Each takes a while, until all has come. */
const STARTS = 4;

const kalvora = await Kalvora.start();
try {
  const phones = [await kalvora.openPhone(), await kalvora.openPhone()] as const;
  await slowDown(...phones);
  // The same customers wait at both, so that only the company is larger.
  await kalvora.control('companyGrows', { waiting: 1800 });
  const sample = await measure(phones[0], 'Ingrid Dahl');
  await phones[0].close();
  // Some wait again, so that the search finds those first that the agent doesn't have, as before.
  await kalvora.control('companyGrows', { members: 5000, chats: 3000, answered: 200, waiting: 100 });
  const large = await measure(phones[1], 'Aaron 3000');
  Object.entries(goals).forEach(([what, [goal, unit]], place) => {
    const [value, reference] = [large[place]!, sample[place]!];
    const ratio = value / reference;
    const details = `${value.toFixed(0)} ${unit} to ${reference.toFixed(0)} ${unit}`;
    report(`${what}, at 5,000 colleagues compared to 42`, [ratio, ratio.toFixed(2)], goal, details);
  });
} finally {
  await kalvora.stop();
}

/** In the order of the goals. `latest` stands first among the conversations. */
async function measure(phone: Page, latest: string): Promise<number[]> {
  await kalvora.signIn(phone, 'agent');
  const row = phone.getByText(latest, { exact: true }).first();
  await row.waitFor({ timeout: 120_000 });
  const starts: number[] = [];
  const standstills: number[] = [];
  for (let pass = 0; pass < STARTS; pass++) {
    await row.hover();
    for (let turn = 0; turn < 100; turn++) {
      await phone.mouse.wheel(0, 1000);
      await phone.waitForTimeout(30);
    }
    starts.push(await timeToDrawPage(phone, kalvora.address, latest));
    standstills.push(await longestStandstill(phone));
  }
  await phone.getByRole('tab', { name: /^Customer service/ }).click();
  await phone.getByText('Unassigned', { exact: true }).click();
  await phone.locator('text=/^Aaron/ >> visible=true').first().waitFor();
  const scrolling = await timeToScroll(phone);
  return [Math.min(...starts), Math.min(...standstills), scrolling, (await measureSearch(phone)) / 1000];
}

/**
 * The app's longest piece of work since the page was opened, until all that a start brings has come. Not the browser's
 * own: for the test that steers it, it copies each large message on the page's thread.
 */
async function longestStandstill(phone: Page): Promise<number> {
  await phone.waitForTimeout(10_000);
  return phone.evaluate(
    () =>
      new Promise<number>((resolve) =>
        new PerformanceObserver((frames) => {
          const scripts = (frames.getEntries() as LongFrame[]).flatMap((frame) => frame.scripts);
          resolve(Math.max(...scripts.map(({ duration }) => duration)));
        }).observe({ type: 'long-animation-frame', buffered: true }),
      ),
  );
}

/** Not known to TypeScript yet. */
type LongFrame = PerformanceEntry & { scripts: PerformanceEntry[] };

async function measureSearch(phone: Page): Promise<number> {
  let received = 0;
  phone.on('websocket', (link) =>
    link.on('framereceived', ({ payload }) => {
      received += payload.length;
    }),
  );
  const untilCalm = async () => {
    for (let before = 0; received === 0 || before !== received; ) {
      before = received;
      await phone.waitForTimeout(5000);
    }
  };
  // Only links that open from now on are heard.
  await phone.reload();
  await phone.getByRole('button', { name: 'Search', exact: true }).last().waitFor();
  await untilCalm();
  await phone.getByRole('button', { name: 'Search', exact: true }).last().click();
  await phone.getByRole('textbox', { name: 'Search' }).fill('order');
  const begin = phone.getByText('Search conversation history');
  await begin.waitFor();
  received = 0;
  await begin.click();
  await untilCalm();
  return received;
}
