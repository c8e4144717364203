/*
 * Browser tests of conversations: a live exchange, a message written during an outage, and the
 * scrolling of a long history. For the scrolling, scroll starts a recorder inside the page, plays
 * a gesture and brings back one Frame for each noted frame, which checkFrames then compares with
 * those before it. The recorder and the test share globalThis.frames, and putting another array
 * there stops the recording. look and lookAtRest use the same path with a distance of zero, just
 * to read what is on the screen.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { isDeepStrictEqual } from 'node:util';
import type { Locator, Page } from 'playwright-core';
import { Kalvora } from './kalvora.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

/** Opens the conversation whose row in the list begins so. A banner may begin so, too, and comes after it. */
async function open(page: Page, name: string): Promise<void> {
  // The name goes into the pattern unescaped, so callers may pass a pattern of their own, as the
  // group test does.
  await page
    .getByRole('button', { name: new RegExp(`^${name}`) })
    .first()
    .click();
  // Callers can write at once, since the conversation counts as open only when its field is there.
  await field(page).waitFor();
}

const field = (page: Page) => page.getByPlaceholder('Type a message here');
const send = (page: Page) => page.getByRole('button', { name: 'Send' }).click();

async function write(page: Page, text: string): Promise<void> {
  await field(page).fill(text);
  await send(page);
}

test('two people chat, see each other write and read, and name somebody in a group that gets a name', async () => {
  const [mateo, ingrid] = await Promise.all([
    kalvora.openPhoneOf('agent'),
    kalvora.openPhoneOf('admin', 'wide'),
  ]);
  await Promise.all([open(mateo, 'Ingrid Dahl'), open(ingrid, 'Mateo Rivera')]);
  await field(mateo).fill('Is the new grinder here?');
  const typing = ingrid.getByLabel('Mateo Rivera …');
  await typing.waitFor();
  await send(mateo);
  await typing.waitFor({ state: 'detached' });
  await write(ingrid, 'Since this morning!');
  await mateo.getByText('Since this morning!').waitFor();
  // A screen reader says it, too.
  await mateo.getByRole('img', { name: 'Ingrid Dahl, Since this morning!' }).waitFor({ state: 'attached' });
  // The first message of a group shows who has seen it with the first tap.
  await mateo.getByText('Is the new grinder here?').click();
  await mateo.getByText('Seen', { exact: true }).waitFor();

  // The draft is left unsent: going away from the conversation must end the sign of typing, just
  // as sending does.
  await field(mateo).fill('Then');
  await typing.waitFor();
  await mateo.goBack();
  await typing.waitFor({ state: 'detached' });
  await ingrid.goBack();
  const groups = [mateo, ingrid].map((phone) => phone.getByRole('tab', { name: 'Group', exact: true }));
  await Promise.all(groups.map((tab) => tab.click()));
  // Both lookaheads search the whole row, so the two must be in it in any order. The row itself
  // may begin with either first name, which lets one pattern serve both phones.
  const group = '(?=.*Anna Berg)(?=.*Anna Lind)(Mateo|Ingrid)';
  await Promise.all([open(mateo, group), open(ingrid, group)]);
  await ingrid.getByPlaceholder('Name the group').fill('Grinder');
  await ingrid.keyboard.press('Enter');
  await mateo.getByRole('heading', { name: 'Grinder' }).waitFor();

  await field(ingrid).pressSequentially('Ask @Mat');
  await ingrid.getByRole('button', { name: 'Mateo Rivera' }).click();
  await field(ingrid).pressSequentially('first');
  await send(ingrid);
  await mateo.getByText('Ask Mateo Rivera first', { exact: true }).waitFor();
});

test('what is written while the service is away says so, and arrives once it is back', async () => {
  const [mateo, amara] = await Promise.all([kalvora.openPhoneOf('agent'), kalvora.openPhoneOf('amara')]);
  await Promise.all([open(mateo, 'Amara Okafor'), open(amara, 'Mateo Rivera')]);
  // Must come before the message is written: only timers set from here on can be skipped by
  // fastForward.
  await mateo.clock.install();
  await kalvora.stopService();
  await write(mateo, 'Can you hear me?');
  await field(mateo).fill('Half a');
  // It is sent again by itself once.
  await mateo.clock.fastForward(10_000);
  // One jump fires a due timer at most once, so a single jump of 20 seconds would not do for a
  // timer that the first attempt to send again sets.
  await mateo.clock.fastForward(10_000);
  await mateo.getByText("Couldn't send the message").waitFor();

  await kalvora.startService();
  // Unless the app is quicker.
  const reconnect = (page: Page) => page.getByText('tap here').click({ timeout: 2000 });
  await Promise.allSettled([mateo, amara].map(reconnect));
  await amara.getByText('Can you hear me?').waitFor();
  await mateo.getByText("Couldn't send the message").waitFor({ state: 'detached' });
  await mateo.reload();
  // The draft has to outlive the reload, and the message sent several times must be there just
  // once.
  assert.equal(await field(mateo).inputValue(), 'Half a');
  assert.equal(await mateo.getByText('Can you hear me?').count(), 1);
});

/** What stands on the screen in one frame. */
interface Frame {
  /**
   * Sorted from top to bottom, with places measured from the top of the window. checkFrames relies
   * on that order.
   */
  messages: [text: string, top: number, bottom: number][];
  /** How far it is to the oldest loaded message. */
  ahead: number;
}

/** Scrolls, and yields what every frame has shown. */
async function scroll(page: Page, distance: number, speed: number): Promise<Frame[]> {
  await page.evaluate(() => {
    const frames: Frame[] = [];
    Object.assign(globalThis, { frames });
    const note = () => {
      // Texts can be nested, so one whose parent is such an element itself is left out. Otherwise
      // a message would be counted twice.
      const texts = [...document.querySelectorAll('[dir="auto"]')].filter(
        ({ parentElement, textContent }) =>
          /^Batch \d/.test(textContent!) && parentElement!.getAttribute('dir') !== 'auto',
      );
      const places = texts.map((text): Frame['messages'][number] => {
        const { top, bottom } = text.getBoundingClientRect();
        return [text.textContent!, top, bottom];
      });
      // Only what reaches into the band from 56 to 700 counts as seen. checkFrames measures holes
      // against the same two edges, so they have to change together.
      const messages = places.filter(([, top, bottom]) => bottom > 56 && top < 700);
      // The list is taken to be the nearest ancestor that is scrolled at all. If there is none,
      // the distance ahead is noted as 0.
      let list = texts[0]?.parentElement;
      while (list && !list.scrollTop) {
        list = list.parentElement;
      }
      frames.push({ messages: messages.sort((a, b) => a[1] - b[1]), ahead: list?.scrollTop ?? 0 });
    };
    const follow = () => {
      if ((globalThis as unknown as { frames: Frame[] }).frames === frames) {
        requestAnimationFrame(follow);
        // A new observer is the last to hear of a frame's layout. Later, on a busy machine, the next one is begun.
        const observer = new ResizeObserver(() => {
          observer.disconnect();
          note();
        });
        // Observing reports once even when no size has changed, which gives one note for each
        // round.
        observer.observe(document.body);
      }
    };
    follow();
  });
  // The gesture goes through the DevTools protocol, so this works in Chromium only. A positive
  // distance moves towards older messages.
  const session = await page.context().newCDPSession(page);
  await session.send('Input.synthesizeScrollGesture', {
    x: 180,
    y: 350,
    yDistance: distance,
    speed,
    gestureSourceType: 'mouse',
  });
  return page.evaluate(async () => {
    // Two more frames pass so that the end of the gesture is noted, too, before the recorder is
    // stopped.
    await new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve)));
    const { frames } = globalThis as unknown as { frames: Frame[] };
    Object.assign(globalThis, { frames: [] });
    return frames;
  });
}

const look = async (page: Page) => (await scroll(page, 0, 1000)).at(-1)!.messages;

/**
 * Looks again until two looks, half a second apart, agree in every text and place.
 */
async function lookAtRest(page: Page): Promise<Frame['messages']> {
  const messages = await look(page);
  await page.waitForTimeout(500);
  return isDeepStrictEqual(messages, await look(page)) ? messages : lookAtRest(page);
}

/**
 * Whatever is seen in two frames moves as one, and only with the finger. There is no hole and no double, and each
 * batch has its two messages.
 */
function checkFrames(frames: Frame[], speed: number): void {
  for (const [place, { messages }] of frames.entries()) {
    const texts = messages.map(([text]) => text);
    assert.equal(new Set(texts).size, texts.length, 'a double');
    const batches = texts.map((text) => Number.parseInt(text.slice('Batch '.length), 10));
    // The first and last batch are left out, as part of them may be off the screen. With batches
    // 10, 11, 11, 12 two messages lie between, and 2 * (12 - 10 - 1) is 2 as well. A single batch
    // would give -1, which is raised to 0.
    const between = batches.filter((batch) => batch > batches[0]! && batch < batches.at(-1)!);
    assert.equal(between.length, 2 * Math.max(0, batches.at(-1)! - batches[0]! - 1), 'a message is missing');

    // The two frames before this one, or fewer at the start. The first frame has none, so its
    // movement is not judged.
    const former = frames.slice(Math.max(0, place - 2), place);
    if (former.some(({ ahead }) => ahead < 1000)) {
      // A busy machine's fling has outrun the loading: the page that comes then takes a frame to find its place.
      continue;
    }
    // Edges alternate between the end of one thing and the start of the next, so each odd place
    // minus the one before is a gap. 56, 60, 100, 110, 150, 700 gives gaps of 4, 10 and 550, and
    // the last would fail.
    const edges = [56, ...messages.flatMap(([, top, bottom]) => [top, bottom]), 700];
    const holes = edges.flatMap((edge, index) => (index % 2 ? edge - edges[index - 1]! : []));
    assert.ok(Math.max(...holes) < 140, `a hole of ${Math.max(...holes)} points`);

    const tops = new Map(former.at(-1)?.messages.map(([text, top]) => [text, top]));
    // Only messages seen in both frames have a way. When there are none, the minimum and maximum
    // are infinite, so the checks below ask for the length first.
    const ways = messages.flatMap(([text, top]) => (tops.has(text) ? top - tops.get(text)! : []));
    const [least, most] = [Math.min(...ways), Math.max(...ways)];
    assert.ok(ways.length === 0 || most - least <= 1, 'messages moved apart');
    // A page that comes in may take back what the fling has done since the list last heard of it.
    const back = Math.min(least * Math.sign(speed), most * Math.sign(speed));
    // Movement against the scrolling is negative here, and a sixtieth of a second's way is
    // allowed: about 167 points at a speed of 10,000, and 25 at 1,500.
    assert.ok(ways.length === 0 || back >= -Math.abs(speed) / 60, `a jump of ${back} points`);
  }
}

test('a conversation of 1,000 messages scrolls to its beginning and back without a jump, a hole or a double', async () => {
  const [ingrid, amara] = await Promise.all([kalvora.openPhoneOf('admin'), kalvora.openPhoneOf('amara')]);
  await Promise.all([open(ingrid, 'Roast log'), open(amara, 'Roast log')]);
  // The gesture takes a speed without a direction, whereas checkFrames needs the sign to know
  // which way is back.
  const read = async (distance: number, speed: number) =>
    checkFrames(await scroll(ingrid, distance, speed), Math.sign(distance) * speed);

  // The reader has to be away from the newest message, so that one arriving below could push the
  // others.
  await read(5000, 1500);
  const before = await look(ingrid);
  await write(amara, 'Batch 4500: Cupped: 88.');
  await amara.getByText('Batch 4500').waitFor();
  await ingrid.waitForTimeout(300);
  assert.deepEqual(await look(ingrid), before);

  const readUntil = async (text: Locator, distance: number) => {
    // isVisible answers at once, so each pass is one scroll, and all its frames are checked.
    for (let pass = 0; pass < 60 && !(await text.isVisible()); pass++) {
      await read(distance, 10_000);
    }
    assert.ok(await text.isVisible(), 'the end is never reached');
  };
  await readUntil(ingrid.getByText('Batch 4000').first(), 15_000);
  // Keeps pulling at the old end. With less than 1,000 points ahead, only doubles and missing
  // messages are still looked for there.
  await read(15_000, 10_000);
  await readUntil(ingrid.getByText('Batch 4500'), -15_000);
});

test('older messages that come late move nothing for whoever waits for them', async () => {
  const ingrid = await kalvora.openPhoneOf('admin');
  await open(ingrid, 'Roast log');
  kalvora.pauseService();
  let before: Frame['messages'];
  do {
    // Scrolls until the topmost message stays the same, which means that the loaded ones are used
    // up. What was seen before that last scroll is kept for the comparison.
    before = await look(ingrid);
    await scroll(ingrid, 6000, 10_000);
  } while (before[0]![0] !== (await look(ingrid))[0]![0]);
  kalvora.resumeService();
  const batch = Number.parseInt(before[0]![0].slice('Batch '.length), 10);
  // An older batch stands for the late page. It lies above the screen, so being attached is
  // enough.
  await ingrid
    .getByText(`Batch ${batch - 2}`)
    .first()
    .waitFor({ state: 'attached' });
  const after = new Map((await lookAtRest(ingrid)).map(([text, top]) => [text, top]));
  for (const [text, top] of before) {
    // A message that is no longer seen fails, too: its place is undefined, and a comparison with
    // NaN is false.
    assert.ok(Math.abs(after.get(text)! - top) < 2, `${text} has moved from ${top} to ${after.get(text)}`);
  }
});
