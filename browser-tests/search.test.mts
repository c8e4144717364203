/*
 * Looks for things far back in a long conversation and checks that the way there and back loses
 * nothing. A client without a browser, made by `chatOf`, reads the same conversation from the
 * service, so that its messages can be compared with the texts that `readUntil` gathers from the
 * page. The second test compares the page with itself, before and after a trip through the
 * timeline.
 */
import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import { CoreClient } from 'core-client';
import type { Page } from 'playwright-core';
import { Kalvora, phones } from './kalvora.mts';
import { servicePort } from './settings.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

const GROUP = 'Daily round';
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last();
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true }).last();

/**
 * Signs in first and then connects, as a member who needs no page. The caller has to call `leave`
 * in the end, since the connection stays open until then.
 */
async function chatOf(member: string) {
  const client = new CoreClient({
    client_id: 'kalvora-ios',
    secret: '',
    CORE_ENV: `http://127.0.0.1:${servicePort}`,
  });
  await client.Auth.login(`${member}@example.com`, 'kalvora-dev');
  await client.XMPP.connect();
  return { chat: await client.XMPP.getClient(), leave: () => client.XMPP.disconnect() };
}

/** All texts that come by while the user scrolls until one of them is in sight. */
async function readUntil(page: Page, end: string): Promise<Set<string>> {
  const seen = new Set<string>();
  // The wheel turns what is under the mouse, so it is put over the messages.
  await page.mouse.move(180, 400);
  // Stops at the wanted text or after 300 passes. It doesn't throw if the text never came; the
  // caller sees that by what is missing.
  for (let pass = 0; pass < 300 && !seen.has(end); pass++) {
    const texts = await page.locator('[dir="auto"]:visible').allInnerTexts();
    for (const text of texts) {
      seen.add(text);
    }
    // Texts are read before each turn, so the first screen counts too. A step of 500 pixels is
    // less than the narrow phone's height of 812, so what was low on one view is still there in
    // the next.
    await page.mouse.wheel(0, 500);
    await page.waitForTimeout(50);
  }
  return seen;
}

test('a message of months ago is found, stands in its place, and leads on to the newest without a gap', async () => {
  const [ingrid, klara] = await Promise.all([kalvora.openPhoneOf('admin'), chatOf('klara')]);
  const { items } = await klara.chat.getMergeViews({});
  const { id, jid } = items.find((item) => item.id === 'round')!;
  const { messages } = await klara.chat.getMessages(jid.bare, true, -1);
  const place = messages.findIndex(({ body }) => body.startsWith('Power cut'));
  // From the message on there must be more than 200, or reading on to the newest would prove
  // little.
  assert.ok(messages.length - place > 200);

  await button(ingrid, 'Search').click();
  // The words stand in another order than in the message, so the search has to find them one by
  // one.
  await ingrid.getByRole('textbox', { name: 'Search' }).fill('quarter power cut');
  await ingrid.getByText('Search conversation history').click();
  await ingrid.getByText('Power cut in the whole quarter').click();
  await ingrid.getByRole('heading', { name: GROUP }).waitFor();
  // The search result has the same text, so the last match is taken, the one in the conversation.
  const found = ingrid.getByText('Power cut in the whole quarter').last();
  await found.waitFor();
  assert.ok((await found.boundingBox())!.y > 56);
  // The message before it has to be there as well: the place has a past and doesn't begin with
  // what was found.
  await ingrid
    .getByText(messages[place - 1]!.body)
    .last()
    .waitFor();

  // Sent while Ingrid stands months back, so it has to wait at the end of what she reads. It also
  // tells `readUntil` where to stop.
  klara.chat.sendMessage({
    id: klara.chat.generateMessageId(),
    conv_id: id,
    to: jid.bare,
    type: 'groupchat',
    body: 'Good night, everybody!',
    references: [],
    acknowledgedStatus: 'SENT',
  });
  const seen = await readUntil(ingrid, 'Good night, everybody!');
  // The list was fetched before the last message was sent. From the found one on, each entry of
  // the type "message" must have been read word for word.
  const missed = messages.slice(place).filter(({ body, mtype }) => mtype === 'message' && !seen.has(body));
  // Comparing texts rather than a number makes a failure name the messages that were skipped.
  assert.deepEqual(
    missed.map(({ body }) => body),
    [],
  );

  await button(ingrid, 'Back').click();
  await ingrid.getByText('Power cut in the whole quarter').waitFor();
  await button(ingrid, 'Back').click();
  await ingrid.getByRole('textbox', { name: 'Search' }).fill('');
  // The emptied field offers the earlier search again, which can be pressed instead of typed.
  await ingrid.getByText('quarter power cut').click();
  await ingrid.getByText('No results found').waitFor();
  await klara.leave();

  await tab(ingrid, 'Labels').click();
  await ingrid.getByRole('textbox', { name: 'Search' }).fill('urgent');
  await ingrid.getByText('Urgent', { exact: true }).waitFor();
  const { x, width } = (await tab(ingrid, 'Labels').boundingBox())!;
  // The last tab has to end within the narrow phone's 375 pixels.
  assert.ok(x + width <= phones.narrow.width);
});

test('the timeline leads into the past, and back to where the user was reading', async () => {
  const ingrid = await kalvora.openPhoneOf('admin', 'wide');
  await button(ingrid, 'Search').click();
  await ingrid.getByRole('textbox', { name: 'Search' }).fill(GROUP);
  await ingrid.getByText('Search conversation history').click();
  await tab(ingrid, 'Conversations').click();
  await ingrid.getByText(GROUP, { exact: true }).last().click();
  await ingrid.getByPlaceholder('Type a message here').waitFor();
  await ingrid.mouse.move(180, 400);
  await ingrid.mouse.wheel(0, -1500);
  // Lets the scrolling come to rest, or the texts taken now would differ from those at the end.
  await ingrid.waitForTimeout(500);
  const texts = () => ingrid.locator('[dir="auto"]:visible').allInnerTexts();
  const before = await texts();

  await button(ingrid, 'Timeline').click();
  // A long press on the first bar whose name fits leads one level down.
  const goDeeper = async (name: RegExp) => {
    const bar = ingrid.getByRole('button', { name }).first();
    await bar.click({ delay: 700 });
    return bar;
  };
  await tab(ingrid, 'Month').click();
  const year = new Date().getFullYear();
  // If this year is 2025, it looks for a bar that starts with "2024 ". The next ones fit names
  // like "2024 March 4th - " and "Mar 04 2024, 2 topics".
  await goDeeper(new RegExp(`^${year - 1} `));
  await goDeeper(/^\d{4} \w+ \d+\w+ - /);
  await goDeeper(/^\w{3} \d\d \d{4}, \d topic/);
  // The second field belongs to the conversation opened from the timeline; the first one is still
  // in the page beneath.
  await ingrid.getByPlaceholder('Type a message here').nth(1).waitFor();
  await button(ingrid, 'Back').click();
  await button(ingrid, 'Close').click();
  await ingrid.waitForTimeout(500);
  // Equal texts mean that the first conversation stands where it was left, neither reloaded at its
  // end nor moved.
  assert.deepEqual(await texts(), before);
});
