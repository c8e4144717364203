/*
 * Times how long a callee waits from pressing Answer to hearing sound, against a bare pair of peer
 * connections in the same page. `prepare` swaps the page's RTCPeerConnection before the first
 * call, so that the app's newest connection can be watched. In each pass one phone calls, the
 * other answers and ends the call, and then the bare pair is timed there. The best time of each
 * series goes into the ratio.
 */
import type { Page } from 'playwright-core';
import { Kalvora } from '../../browser-tests/kalvora.mts';
import { PASSES, report } from '../browserMeasures.mts';

const GOAL = 2;

const kalvora = await Kalvora.start();
try {
  const [caller, callee] = (await Promise.all([
    kalvora.openPhoneOf('agent'),
    kalvora.openPhoneOf('admin'),
  ])) as [Page, Page];
  await callee.evaluate(prepare);
  await caller.getByRole('button', { name: /^Ingrid Dahl/ }).click();
  const answers: number[] = [];
  const pairs: number[] = [];
  for (let pass = 0; pass < PASSES; pass++) {
    await caller.getByRole('button', { name: 'Call', exact: true }).click();
    await caller.getByText('Free Internet call').click();
    const answer = callee.getByRole('button', { name: 'Answer', exact: true });
    await answer.waitFor();
    // Started but not awaited: its click listener has to be in the page before the press below,
    // and its promise resolves only after sound has played.
    const time = callee.evaluate(() => (globalThis as unknown as Measures).timeToSound());
    await answer.click();
    answers.push(await time);
    await callee.getByRole('button', { name: 'End call' }).click();
    for (const phone of [caller, callee]) {
      await phone.getByRole('button', { name: 'Perfect', exact: true }).click();
    }
    pairs.push(await callee.evaluate(() => (globalThis as unknown as Measures).timeOfBarePair()));
  }
  const [time, reference] = [Math.min(...answers), Math.min(...pairs)];
  report(
    'From the press on “Answer” to the first sound, compared to a bare pair of connections',
    [time / reference, (time / reference).toFixed(2)],
    GOAL,
    `${time.toFixed(0)} ms to ${reference.toFixed(0)} ms`,
  );
} finally {
  await kalvora.stop();
}

interface Measures {
  /** From the next press. */
  timeToSound(): Promise<number>;
  timeOfBarePair(): Promise<number>;
}

/** Runs in the page, before its first call. */
function prepare(): void {
  const Connection = globalThis.RTCPeerConnection;
  let latest: RTCPeerConnection | undefined;
  // A subclass, so the app still gets working connections while the newest one is noted.
  globalThis.RTCPeerConnection = class extends Connection {
    constructor(settings?: RTCConfiguration) {
      super(settings);
      latest = this;
    }
  };

  // Takes a function, since the app may create its connection only after the polling has begun.
  // Until then nothing counts as played, and the loop asks again 2 ms later.
  async function soundOf(connection: () => RTCPeerConnection | undefined): Promise<number> {
    for (;;) {
      const reports = await connection()?.getStats();
      let played = 0;
      reports?.forEach(({ type, kind, jitterBufferEmittedCount = 0 }) => {
        if (type === 'inbound-rtp' && kind === 'audio') {
          played += jitterBufferEmittedCount;
        }
      });
      if (played > 0) {
        return performance.now();
      }
      await new Promise((resolve) => setTimeout(resolve, 2));
    }
  }

  const measures: Measures = {
    timeToSound: () =>
      new Promise((resolve) => {
        // Forgets the previous call's connection, whose count is above zero already and could end
        // the wait at once.
        latest = undefined;
        const press = async ({ timeStamp }: Event) => resolve((await soundOf(() => latest)) - timeStamp);
        addEventListener('click', press, { capture: true, once: true });
      }),

    async timeOfBarePair() {
      const start = performance.now();
      const microphone = await navigator.mediaDevices.getUserMedia({ audio: true });
      // `Connection` is the browser's own class, so these two never become `latest`.
      const [speaking, hearing] = [new Connection(), new Connection()];
      // The null candidate that ends the gathering is skipped.
      speaking.onicecandidate = ({ candidate }) => candidate && hearing.addIceCandidate(candidate);
      hearing.onicecandidate = ({ candidate }) => candidate && speaking.addIceCandidate(candidate);
      speaking.addTrack(microphone.getAudioTracks()[0]!, microphone);
      const player = new Audio();
      hearing.ontrack = ({ streams: [stream] }) => {
        player.srcObject = stream!;
        player.play();
      };
      await speaking.setLocalDescription();
      await hearing.setRemoteDescription(speaking.localDescription!);
      await hearing.setLocalDescription();
      await speaking.setRemoteDescription(hearing.localDescription!);
      const time = (await soundOf(() => hearing)) - start;
      player.srcObject = null;
      for (const connection of [speaking, hearing]) {
        connection.close();
      }
      for (const track of microphone.getTracks()) {
        track.stop();
      }
      return time;
    },
  };
  // Later `evaluate` calls reach these functions only through the page's globals.
  Object.assign(globalThis, measures);
}
