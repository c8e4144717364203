/*
 * Compares the app's start to that of an empty view, which is built into the site's folder and
 * opened from the same address. Both pages are visited beforehand until the browser keeps their
 * compiled code. The best of each series counts: 600 ms against 400 ms gives 1.50, which still
 * meets the goal.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { run } from '../../browser-tests/buildSite.mts';
import { Kalvora } from '../../browser-tests/kalvora.mts';
import { servicePort, siteFolder } from '../../browser-tests/settings.mts';
import { keepCompiledCode, PASSES, slowDown, timeToDrawPage } from '../browserMeasures.mts';

const GOAL = 1.5;

const kalvora = await Kalvora.start();
try {
  buildEmptyView();
  const phone = await kalvora.openPhoneOf('admin');
  await slowDown(phone);

  const emptyView = `${kalvora.address}/emptyView.html`;
  await keepCompiledCode(phone, kalvora.address);
  await keepCompiledCode(phone, emptyView);

  const app: number[] = [];
  const empty: number[] = [];
  // The two pages take turns, so that a slow spell of the machine is likely to touch both series.
  for (let pass = 0; pass < PASSES; pass++) {
    app.push(await timeToDrawPage(phone, kalvora.address, 'Roast log'));
    empty.push(await timeToDrawPage(phone, emptyView, ''));
  }
  const [time, reference] = [Math.min(...app), Math.min(...empty)];
  const ratio = time / reference;
  console.log(
    `From the page's first byte to the stored conversations, compared to an empty view: ${ratio.toFixed(2)} ` +
      `(goal: at most ${GOAL}, ${ratio <= GOAL ? 'met' : 'MISSED'}; ${time.toFixed(0)} ms to ${reference.toFixed(0)} ms)`,
  );
} finally {
  await kalvora.stop();
}

function buildEmptyView(): void {
  run(
    'expo',
    [
      ...['export:embed', '--platform', 'web', '--dev', 'false', '--minify', 'true'],
      ...['--entry-file', 'bench/browser/emptyView.tsx', '--bundle-output', join(siteFolder, 'emptyView.js')],
    ],
    { EXPO_PUBLIC_CORE_ENV: `http://127.0.0.1:${servicePort}` },
  );
  // The script stands after the root element, which therefore exists by the time the bundle runs.
  writeFileSync(
    join(siteFolder, 'emptyView.html'),
    '<div id="root"></div><script src="/emptyView.js"></script>',
  );
}
