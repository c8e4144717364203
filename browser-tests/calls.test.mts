import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { Kalvora } from './kalvora.mts';

let kalvora: Kalvora;

before(async () => {
  kalvora = await Kalvora.start();
});
after(() => kalvora.stop());

interface Media {
  tracks: MediaStreamTrack[];
  connections: RTCPeerConnection[];
}

/** Notes whatever the page captures, and its connections. */
function watchMedia(page: Page): Promise<void> {
  return page.evaluate(() => {
    const media: Media = { tracks: [], connections: [] };
    const { mediaDevices } = navigator;
    const capture = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async (wanted) => {
      const stream = await capture(wanted);
      media.tracks.push(...stream.getTracks());
      return stream;
    };
    const Connection = globalThis.RTCPeerConnection;
    globalThis.RTCPeerConnection = class extends Connection {
      constructor(settings?: RTCConfiguration) {
        super(settings);
        media.connections.push(this);
      }
    };
    Object.assign(globalThis, { media });
  });
}

/** The microphones and cameras that are on. */
const openDevices = (page: Page) =>
  page.evaluate(() =>
    (globalThis as unknown as { media: Media }).media.tracks
      .filter(({ readyState }) => readyState === 'live')
      .map(({ kind }) => kind),
  );

/** How much sound has come in since the beginning of the call. */
const heard = (page: Page) =>
  page.evaluate(async () => {
    const { connections } = (globalThis as unknown as { media: Media }).media;
    const reports = [...((await connections.at(-1)!.getStats()) as unknown as Map<string, object>).values()];
    return reports.reduce(
      (sum, report) =>
        sum +
        ('totalAudioEnergy' in report && 'packetsReceived' in report ? Number(report.totalAudioEnergy) : 0),
      0,
    );
  });

/** The test's microphones beep once a second. What was sent before a change may still be on its way. */
async function expectSound(page: Page, isExpected: boolean): Promise<void> {
  for (let attempt = 0; attempt < 10; attempt++) {
    const before = await heard(page);
    await page.waitForTimeout(1500);
    if ((await heard(page)) - before > 0.01 === isExpected) {
      return;
    }
  }
  assert.fail(isExpected ? 'Nothing is heard' : 'Something is heard');
}

async function openPhones(...members: string[]): Promise<Page[]> {
  const phones = await Promise.all(members.map((member) => kalvora.openPhoneOf(member)));
  await Promise.all(phones.map(watchMedia));
  return phones;
}

const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

async function call(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: new RegExp(`^${name}`) }).click();
  await press(page, 'Call');
  await page.getByText('Free Internet call').click();
}

test('two people talk, mute, wait for each other, and leave nothing open', async () => {
  const [mateo, ingrid] = (await openPhones('agent', 'admin')) as [Page, Page];
  await ingrid.getByRole('button', { name: /^Amara Okafor/ }).click();
  await ingrid.getByPlaceholder('Type a message here').fill('Half a');
  await call(mateo, 'Ingrid Dahl');
  await press(ingrid, 'Answer');
  await mateo.getByText('00:01').waitFor();
  await Promise.all([expectSound(mateo, true), expectSound(ingrid, true)]);

  const mute = mateo.getByRole('switch', { name: 'Mute' });
  await mute.click();
  await Promise.all([expectSound(mateo, true), expectSound(ingrid, false)]);
  await mute.click();

  await press(mateo, 'Hold');
  const bar = mateo.getByText('Touch to return to call');
  await bar.waitFor();
  await expectSound(mateo, false);
  await bar.click();
  await Promise.all([expectSound(mateo, true), expectSound(ingrid, true)]);

  await press(mateo, 'End call');
  await Promise.all([mateo, ingrid].map((phone) => phone.getByText('Call ended').waitFor()));
  assert.deepEqual(await Promise.all([openDevices(mateo), openDevices(ingrid)]), [[], []]);
});

test('a call whose other side or service has vanished ends, and leaves nothing open', async () => {
  const [mateo, ingrid] = (await openPhones('agent', 'admin')) as [Page, Page];
  const talk = async () => {
    await press(mateo, 'Call');
    await mateo.getByText('Free Internet call').click();
    await press(ingrid, 'Answer');
    await mateo.getByText('00:01').waitFor();
  };
  const isOver = async (phone: Page) => {
    await phone.getByText(/^(Call ended|The call ended)/).waitFor({ timeout: 60_000 });
    assert.deepEqual(await openDevices(phone), []);
    await press(phone, 'Perfect');
  };
  await mateo.getByRole('button', { name: /^Ingrid Dahl/ }).click();
  await talk();
  await kalvora.stopService();
  await Promise.all([isOver(mateo), isOver(ingrid)]);
  await kalvora.startService();
  // Unless the app is quicker.
  await Promise.allSettled(
    [mateo, ingrid].map((phone) => phone.getByText('tap here').click({ timeout: 2000 })),
  );
  await ingrid.getByRole('button', { name: /^Mateo Rivera/ }).waitFor();
  await talk();
  await ingrid.close();
  await isOver(mateo);
});
