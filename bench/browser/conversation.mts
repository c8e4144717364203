import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { CoreClient } from 'core-client';
import type { Page } from 'playwright-core';
import { run } from '../../browser-tests/buildSite.mts';
import { Kalvora } from '../../browser-tests/kalvora.mts';
import { servicePort, siteFolder } from '../../browser-tests/settings.mts';

const GROUP = 'Roast log';
/** Of the group, when it is opened; the list that it is compared to has as many rows. */
const LOADED_MESSAGES = 100;
/** The best one counts: what else the machine does can only add to a time. */
const PASSES = 8;

const kalvora = await Kalvora.start();
try {
  const plain = await openPlainRows();
  const phone = await kalvora.openPhoneOf('admin');
  await phone.getByText(GROUP, { exact: true }).waitFor();
  for (const page of [plain, phone]) {
    const session = await page.context().newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
  }
  console.log("At a quarter of the processor's speed:");
  await measureOpening(plain, phone);
  await phone.getByText(GROUP, { exact: true }).first().click();
  await measureTyping(phone);
  await measureLiveMessages(phone);
} finally {
  await kalvora.stop();
}

async function openPlainRows(): Promise<Page> {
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
  await page.goto(`${kalvora.address}/plainRows.html?rows=${LOADED_MESSAGES}`);
  return page;
}

async function measureOpening(plain: Page, phone: Page): Promise<void> {
  const rows: number[] = [];
  const conversation: number[] = [];
  for (let pass = 0; pass < PASSES; pass++) {
    rows.push(await timeToDraw(plain, 'Open', 'Colombia Huila'));
    conversation.push(await timeToDraw(phone, GROUP, 'Batch 4499'));
    await plain.getByText('Open').click();
    await phone.getByRole('button', { name: 'Back' }).last().click();
  }
  const [time, reference] = [Math.min(...conversation), Math.min(...rows)];
  const ratio = time / reference;
  report(
    'From the press on a loaded conversation to its messages, compared to as many plain text rows',
    [ratio, ratio.toFixed(2)],
    3,
    `${time.toFixed(0)} ms to ${reference.toFixed(0)} ms`,
  );
}

/** From the press until a text that begins so is on the screen. */
async function timeToDraw(page: Page, pressed: string, start: string): Promise<number> {
  const time = page.evaluate(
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
  await page.getByText(pressed, { exact: true }).first().click();
  return time;
}

async function measureTyping(phone: Page): Promise<void> {
  await phone.getByRole('textbox').click();
  await phone.evaluate(() => {
    const seen = { keys: [] as number[], changes: 0 };
    Object.assign(globalThis, { seen });
    const list = [...document.querySelectorAll('div')].find((element) => element.scrollHeight > 3000)!;
    new MutationObserver(({ length }) => {
      seen.changes += length;
    }).observe(list, { subtree: true, childList: true, characterData: true, attributes: true });
    const { port1, port2 } = new MessageChannel();
    let pressed = 0;
    port1.onmessage = () => {
      // Lays out what the key has changed.
      void document.body.offsetHeight;
      seen.keys.push(performance.now() - pressed);
    };
    const press = ({ timeStamp }: Event) => {
      pressed = timeStamp;
      port2.postMessage('');
    };
    addEventListener('keydown', press, true);
  });
  await phone.keyboard.type('The next batch is ready for the mill, and the one after it will be.', {
    delay: 60,
  });
  const { keys, changes } = await phone.evaluate(
    () => (globalThis as unknown as { seen: { keys: number[]; changes: number } }).seen,
  );
  const middle = keys.sort((a, b) => a - b)[keys.length >> 1]!;
  report('Work for a letter typed', [middle, `${middle.toFixed(1)} ms`], 1000 / 60, 'one frame');
  report('Changes in the list of messages meanwhile', [changes, String(changes)], 0);
}

async function measureLiveMessages(phone: Page): Promise<void> {
  const amara = await signIn('amara');
  const idle: number[] = [];
  const busy: number[] = [];
  for (let pass = 0; pass < PASSES; pass++) {
    idle.push(await longestFrame(phone, () => phone.waitForTimeout(1000)));
    busy.push(await longestFrame(phone, () => amara.write(10, 100)));
  }
  await amara.leave();
  const longest = Math.min(...busy);
  report(
    'Longest frame while ten messages a second come in',
    [longest, `${longest.toFixed(0)} ms`],
    50,
    `without any ${Math.min(...idle).toFixed(0)} to ${Math.max(...idle).toFixed(0)} ms`,
  );
}

async function longestFrame(phone: Page, action: () => Promise<void>): Promise<number> {
  await phone.evaluate(() => {
    const watch = { longest: 0, isOver: false };
    Object.assign(globalThis, { watch });
    const next = (last: number) =>
      requestAnimationFrame((now) => {
        watch.longest = Math.max(watch.longest, now - last);
        if (!watch.isOver) {
          next(now);
        }
      });
    requestAnimationFrame(next);
  });
  await action();
  return phone.evaluate(() => {
    const { watch } = globalThis as unknown as { watch: { longest: number; isOver: boolean } };
    watch.isOver = true;
    return watch.longest;
  });
}

async function signIn(member: string) {
  const client = new CoreClient({
    client_id: 'kalvora-ios',
    secret: '',
    CORE_ENV: `http://127.0.0.1:${servicePort}`,
  });
  await client.Auth.login(`${member}@example.com`, 'kalvora-dev');
  await client.XMPP.connect();
  const chat = await client.XMPP.getClient();
  const { items } = await chat.getMergeViews({});
  const { id, jid } = items.find((item) => item.id === 'roast-log')!;
  return {
    async write(count: number, pause: number) {
      for (let number = 0; number < count; number++) {
        chat.sendMessage({
          id: chat.generateMessageId(),
          conv_id: id,
          to: jid.bare,
          type: 'groupchat',
          body: 'The next batch is ready for the mill.',
          references: [],
          acknowledgedStatus: 'SENT',
        });
        await new Promise((resolve) => setTimeout(resolve, pause));
      }
    },
    leave: () => client.XMPP.disconnect(),
  };
}

function report(what: string, [value, shown]: [number, string], goal: number, details = ''): void {
  const verdict = value <= goal ? 'met' : 'MISSED';
  const goalText = `goal: at most ${Number(goal.toFixed(1))}, ${verdict}`;
  console.log(`${what}: ${shown} (${[goalText, details].filter(Boolean).join('; ')})`);
}
