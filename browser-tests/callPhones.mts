import assert from 'node:assert/strict';
import type { Page } from 'playwright-core';
import type { Kalvora } from './kalvora.mts';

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
export const openDevices = (page: Page) =>
  page.evaluate(() =>
    (globalThis as unknown as { media: Media }).media.tracks
      .filter(({ readyState }) => readyState === 'live')
      .map(({ kind }) => kind),
  );

/** How much sound has come in since the beginning of the call. */
const heard = (page: Page) =>
  page.evaluate(async () => {
    const { connections } = (globalThis as unknown as { media: Media }).media;
    const stats = (await connections.at(-1)?.getStats()) as Map<string, object> | undefined;
    const reports = [...(stats?.values() ?? [])];
    return reports.reduce(
      (sum, report) =>
        sum +
        ('totalAudioEnergy' in report && 'packetsReceived' in report ? Number(report.totalAudioEnergy) : 0),
      0,
    );
  });

/** The test's microphones beep once a second. What was sent before a change may still be on its way. */
export async function expectSound(page: Page, isExpected: boolean): Promise<void> {
  for (let attempt = 0; attempt < 10; attempt++) {
    const before = await heard(page);
    await page.waitForTimeout(1500);
    if ((await heard(page)) - before > 0.01 === isExpected) {
      return;
    }
  }
  assert.fail(isExpected ? 'Nothing is heard' : 'Something is heard');
}

/** Phones whose microphones and cameras the test watches. */
export async function openPhones(kalvora: Kalvora, ...members: string[]): Promise<Page[]> {
  const phones = await Promise.all(members.map((member) => kalvora.openPhoneOf(member)));
  await Promise.all(phones.map(watchMedia));
  return phones;
}

export const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();

export async function call(page: Page, name: string): Promise<void> {
  await page.getByRole('button', { name: new RegExp(`^${name}`) }).click();
  await press(page, 'Call');
  await page.getByText('Free Internet call').click();
}
