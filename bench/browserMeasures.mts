import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Locator, Page } from 'playwright-core';
import { run } from '../browser-tests/buildSite.mts';
import type { Kalvora } from '../browser-tests/kalvora.mts';
import { siteFolder } from '../browser-tests/settings.mts';

/** The best one counts: what else the machine does can only add to a time. */
export const PASSES = 8;

/** In milliseconds: two of the screen's own, so that nobody sees a list stop. */
export const LONGEST_FRAME = 34;

/** A list of nothing but texts, which a press on "Open" shows and hides. */
export async function openPlainRows(kalvora: Kalvora, rows: number): Promise<Page> {
  run('expo', [
    ...['export:embed', '--platform', 'web', '--dev', 'false', '--minify', 'true'],
    ...['--entry-file', 'bench/browser/plainRows.tsx', '--bundle-output', join(siteFolder, 'plainRows.js')],
  ]);
  writeFileSync(
    join(siteFolder, 'plainRows.html'),
    `<style>html, body { height: 100%; margin: 0 } #root { display: flex; height: 100% }</style>
    <div id="root"></div><script src="/plainRows.js"></script>`,
  );
  const page = await kalvora.openPhone();
  await page.goto(`${kalvora.address}/plainRows.html?rows=${rows}`);
  return page;
}

export async function slowDown(...pages: Page[]): Promise<void> {
  for (const page of pages) {
    const session = await page.context().newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  }
  console.log("At a quarter of the processor's speed:");
}

/**
 * Opens the page as often, and for as long, as the browser needs to keep its compiled code. Users' browsers have that:
 * without it, or with what a short visit has compiled, a start takes up to half as long again.
 */
export async function keepCompiledCode(phone: Page, address: string): Promise<void> {
  for (let visit = 0; visit < 3; visit++) {
    await phone.goto(address);
    await phone.waitForTimeout(4000);
  }
}

/** From the page's first byte until something with this text is drawn. */
export async function timeToDrawPage(phone: Page, address: string, text: string): Promise<number> {
  await phone.goto(address, { waitUntil: 'commit' });
  return phone.evaluate(
    (awaited) =>
      new Promise<number>((resolve) => {
        const look = () => {
          const drawn = document.getElementById('root')?.firstElementChild;
          if (drawn?.textContent?.includes(awaited)) {
            const [{ responseStart }] = performance.getEntriesByType('navigation') as [
              PerformanceNavigationTiming,
            ];
            resolve(performance.now() - responseStart);
          } else {
            requestAnimationFrame(look);
          }
        };
        look();
      }),
    text,
  );
}

interface Opening {
  press: Locator;
  /** Begins one of the rows that come. */
  text: string;
  leave: () => Promise<void>;
  /** How many times as long it may take. */
  goal: number;
}

/** Compares the opening of a list to that of as many plain text rows. */
export async function reportOpening(
  plain: Page,
  what: string,
  { press, text, leave, goal }: Opening,
): Promise<void> {
  const open = plain.getByText('Open');
  const rows: number[] = [];
  const times: number[] = [];
  for (let pass = 0; pass < PASSES; pass++) {
    rows.push(await timeToDraw(open, 'Colombia Huila'));
    times.push(await timeToDraw(press, text));
    await open.click();
    await leave();
  }
  const [time, reference] = [Math.min(...times), Math.min(...rows)];
  const ratio = time / reference;
  report(
    `${what}, compared to as many plain text rows`,
    [ratio, ratio.toFixed(2)],
    goal,
    `${time.toFixed(0)} ms to ${reference.toFixed(0)} ms`,
  );
}

/** From the press until a text that begins so is on the screen. */
async function timeToDraw(pressed: Locator, start: string): Promise<number> {
  const time = pressed.page().evaluate(
    (text) =>
      new Promise<number>((resolve) => {
        const isDrawn = (element: Element) => {
          const { top, bottom } = element.getBoundingClientRect();
          const isInSight =
            element.checkVisibility({ opacityProperty: true }) && top > 0 && bottom < innerHeight;
          return isInSight && element.textContent!.includes(text);
        };
        const press = ({ timeStamp }: Event) => {
          const look = () =>
            // Right after the frame.
            setTimeout(() =>
              [...document.querySelectorAll('[dir="auto"]')].some(isDrawn)
                ? resolve(performance.now() - timeStamp)
                : requestAnimationFrame(look),
            );
          requestAnimationFrame(look);
        };
        addEventListener('click', press, { capture: true, once: true });
      }),
    start,
  );
  await pressed.click();
  return time;
}

/** What one letter costs until it can be drawn, wherever the screen's frames fall. */
export async function reportTyping(field: Locator, text: string): Promise<void> {
  const page = field.page();
  await field.click();
  await page.evaluate(() => {
    const typing = { work: 0 };
    Object.assign(globalThis, { typing });
    for (const type of ['keydown', 'keypress', 'input', 'keyup']) {
      let start = 0;
      // The window is the first that hears of a key, and the last.
      addEventListener(type, () => (start = performance.now()), true);
      addEventListener(type, () => {
        // Lays out what the key has changed.
        void document.body.offsetHeight;
        typing.work += performance.now() - start;
      });
    }
  });
  await page.keyboard.type(text, { delay: 60 });
  const { work } = await page.evaluate(() => (globalThis as unknown as { typing: { work: number } }).typing);
  const letter = work / text.length;
  report('Work for a letter typed', [letter, `${letter.toFixed(1)} ms`], 6);
}

/** A quick flick: nearly one new row in every frame. */
const POINTS_A_FRAME = 60;
const FRAMES = 300;

/**
 * Moves the long list that is on the screen, and tells how long the longest frame took. Every pass does the same, so
 * the best time of each frame counts. A list that is read from its end upwards is shown anew there before each pass.
 */
export async function reportScrolling(
  page: Page,
  rowsOfList: string,
  showEnd?: () => Promise<void>,
): Promise<void> {
  const step = showEnd ? -POINTS_A_FRAME : POINTS_A_FRAME;
  await scroll(page, step);
  const moving = [];
  const still = [];
  for (let pass = 0; pass < PASSES; pass++) {
    await showEnd?.();
    moving.push(await scroll(page, step));
    still.push(await scroll(page, 0));
  }
  const longest = longestOf(moving);
  report(
    `Longest frame while ${rowsOfList} scroll`,
    [longest, `${longest.toFixed(0)} ms`],
    LONGEST_FRAME,
    `a still list takes ${longestOf(still).toFixed(0)} ms`,
  );
}

/** How long the same way through the long list takes that is on the screen: with every late frame it takes longer. */
export async function timeToScroll(page: Page): Promise<number> {
  const times: number[] = [];
  for (let pass = 0; pass < PASSES; pass++) {
    times.push((await scroll(page, POINTS_A_FRAME)).reduce((sum, time) => sum + time));
  }
  return Math.min(...times);
}

const longestOf = (passes: readonly number[][]) =>
  Math.max(...passes[0]!.map((_, frame) => Math.min(...passes.map((times) => times[frame]!))));

/** Moves the list in every frame, and yields how long each took. */
const scroll = (page: Page, step: number) =>
  page.evaluate(
    async ({ step, frames }) => {
      const list = [...document.querySelectorAll('div')]
        .filter((element) => element.clientHeight > 0 && getComputedStyle(element).overflowY === 'auto')
        .reduce((longest, other) => (other.scrollHeight > longest.scrollHeight ? other : longest));
      if (step > 0) {
        list.scrollTop = 0;
        // The leap back is no part of it.
        await new Promise((resolve) => setTimeout(resolve, 500));
      }
      const nextFrame = () => new Promise<number>(requestAnimationFrame);
      const times: number[] = [];
      let last = await nextFrame();
      for (let frame = 0; frame < frames; frame++) {
        list.scrollTop += step;
        const now = await nextFrame();
        times.push(now - last);
        last = now;
      }
      return times;
    },
    { step, frames: FRAMES },
  );

export function report(what: string, [value, shown]: [number, string], goal: number, details = ''): void {
  const verdict = value <= goal ? 'met' : 'MISSED';
  const goalText = `goal: at most ${Number(goal.toFixed(2))}, ${verdict}`;
  console.log(`${what}: ${shown} (${[goalText, details].filter(Boolean).join('; ')})`);
}
