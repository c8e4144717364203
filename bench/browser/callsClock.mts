/*
 * Counts what changes in the caller's page for each tick of a running call's clock. One phone
 * calls another, and `countChanges` then watches the app's root element inside the page for five
 * ticks. Five changes in five ticks give 1.00 and meet the goal, while ten give 2.00 and miss it.
 */
import type { Page } from 'playwright-core';
import { Kalvora } from '../../browser-tests/kalvora.mts';
import { report } from '../browserMeasures.mts';

const SECONDS = 5;

const kalvora = await Kalvora.start();
try {
  const [caller, callee] = (await Promise.all([
    kalvora.openPhoneOf('agent'),
    kalvora.openPhoneOf('admin'),
  ])) as [Page, Page];
  await caller.getByRole('button', { name: /^Ingrid Dahl/ }).click();
  await caller.getByRole('button', { name: 'Call', exact: true }).click();
  await caller.getByText('Free Internet call').click();
  await callee.getByRole('button', { name: 'Answer', exact: true }).click();
  // Waits until the clock runs, so that the changes while the call is set up stay out of the
  // count.
  await caller.getByText('00:02').waitFor();
  const [changes, ticks] = await caller.evaluate(countChanges, SECONDS);
  report(
    'What the running clock of a call changes on the screen, compared to the clock itself',
    [changes / ticks, (changes / ticks).toFixed(2)],
    1,
    `${changes} changes in ${ticks} seconds`,
  );
} finally {
  await kalvora.stop();
}

/** How much of the page changes while the clock ticks so often. */
function countChanges(seconds: number): Promise<[changes: number, ticks: number]> {
  return new Promise((resolve) => {
    let changes = 0;
    let ticks = 0;
    const observer = new MutationObserver((records) => {
      changes += records.length;
      // A batch of records adds one tick at most, however many of them concern the clock, while
      // `changes` takes in each record.
      ticks += Number(records.some(({ target }) => /^\d\d:\d\d$/.test(target.textContent!)));
      if (ticks === seconds) {
        observer.disconnect();
        resolve([changes, ticks]);
      }
    });
    // What is read out stands beside the app, and is no change on the screen.
    observer.observe(document.getElementById('root')!, {
      subtree: true,
      childList: true,
      characterData: true,
      attributes: true,
    });
  });
}
