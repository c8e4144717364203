/*
 * Measures a group conversation with a hundred loaded messages in four ways: opening it, scrolling
 * it, typing in it, and receiving messages while it is open. The opening is compared to a plain
 * list of as many rows, with both pages slowed down alike. The later steps need the conversation
 * that `press.click()` leaves open. For the live messages, a second member signs in from Node,
 * without a browser.
 */
import { CoreClient } from 'core-client';
import type { Page } from 'playwright-core';
import { Kalvora } from '../../browser-tests/kalvora.mts';
import { servicePort } from '../../browser-tests/settings.mts';
import {
  LONGEST_FRAME,
  openPlainRows,
  PASSES,
  report,
  reportOpening,
  reportScrolling,
  reportTyping,
  slowDown,
} from '../browserMeasures.mts';

const GROUP = 'Roast log';
/** Of the group, when it is opened; the list that it is compared to has as many rows. */
const LOADED_MESSAGES = 100;

const kalvora = await Kalvora.start();
try {
  const plain = await openPlainRows(kalvora, LOADED_MESSAGES);
  const phone = await kalvora.openPhoneOf('admin');
  await phone.getByText(GROUP, { exact: true }).waitFor();
  await slowDown(plain, phone);
  const press = phone.getByText(GROUP, { exact: true }).first();
  const leave = () => phone.getByRole('button', { name: 'Back' }).last().click();
  await reportOpening(plain, 'From the press on a loaded conversation to its messages', {
    press,
    text: 'Batch 4499',
    leave,
    goal: 2,
  });
  await press.click();
  // Passing a callback makes `reportScrolling` move upwards, from the newest messages to older
  // ones.
  await reportScrolling(phone, 'its messages', async () => {
    // It draws them anew.
    await leave();
    await press.click();
    await phone.waitForTimeout(500);
  });
  await measureTyping(phone);
  await measureLiveMessages(phone);
} finally {
  await kalvora.stop();
}

async function measureTyping(phone: Page): Promise<void> {
  await phone.evaluate(() => {
    // An object in the page's globals, so that the observer and the later reading share one
    // counter.
    const seen = { changes: 0 };
    Object.assign(globalThis, { seen });
    // The first div in document order with more than 3000 pixels of content is taken for the list,
    // so the conversation has to be that long.
    const list = [...document.querySelectorAll('div')].find((element) => element.scrollHeight > 3000)!;
    new MutationObserver(({ length }) => {
      seen.changes += length;
    }).observe(list, { subtree: true, childList: true, characterData: true, attributes: true });
  });
  await reportTyping(
    phone.getByRole('textbox'),
    'The next batch is ready for the mill, and the one after it will be.',
  );
  const { changes } = await phone.evaluate(
    () => (globalThis as unknown as { seen: { changes: number } }).seen,
  );
  // With a goal of 0, a single change in the list while typing misses it.
  report('Changes in the list of messages meanwhile', [changes, String(changes)], 0);
}

async function measureLiveMessages(phone: Page): Promise<void> {
  const amara = await signIn('amara');
  const idle: number[] = [];
  const busy: number[] = [];
  for (let pass = 0; pass < PASSES; pass++) {
    // A second without messages shows what the machine's frames take anyway. The ten messages
    // below, 100 ms apart, last about as long.
    idle.push(await longestFrame(phone, () => phone.waitForTimeout(1000)));
    busy.push(await longestFrame(phone, () => amara.write(10, 100)));
  }
  await amara.leave();
  const longest = Math.min(...busy);
  report(
    'Longest frame while ten messages a second come in',
    [longest, `${longest.toFixed(0)} ms`],
    LONGEST_FRAME,
    `without any ${Math.min(...idle).toFixed(0)} to ${Math.max(...idle).toFixed(0)} ms`,
  );
}

/**
 * Starts a frame loop in the page, runs the action from Node meanwhile, and then reads the longest
 * gap between two frames.
 */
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
    // The first frame only gives `next` its starting time, so the wait before it isn't measured.
    requestAnimationFrame(next);
  });
  await action();
  return phone.evaluate(() => {
    const { watch } = globalThis as unknown as { watch: { longest: number; isOver: boolean } };
    // Ends the loop at its next frame. Without this, the loops of earlier passes would run on
    // beside the new one.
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
  // The group has to be among the conversations returned here, or taking `id` and `jid` apart
  // throws.
  const { id, jid } = items.find((item) => item.id === 'roast-log')!;
  return {
    async write(count: number, pause: number) {
      for (let number = 0; number < count; number++) {
        // The sending isn't awaited, so the pause alone sets the pace.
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
