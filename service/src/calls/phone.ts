import type { Addr, Id } from 'core-client';
import { numberAddress } from '../messaging/addresses.ts';
import { portraitOf } from '../people/people.ts';
import { ownersOf } from '../people/reachable.ts';
import { tune } from '../sound/tune.ts';
import { notes } from '../sound/tunes.ts';
import type { Call } from './call.ts';
import type { Heard, Listener } from './media/listener.ts';
import { PlayedSide } from './playedSide.ts';
import { callerId, type Introduction } from './side.ts';
import { studio } from './studio.ts';

/** How a simulated phone reacts: somebody answers, it is busy, or nobody answers. */
export type Habit = 'answers' | 'busy' | 'silent';

/** Milliseconds until the phone is answered. */
const REACTION = 1_000;

/** Milliseconds for which a phone rings when the service calls it first. */
const RING_TIME = 30_000;

/** A phone outside the app. */
export class Phone extends PlayedSide {
  readonly number: string;
  private listener: Listener | undefined;

  /** `owner`: the user whose own phone it is. */
  constructor(call: Call, callId: Id, number: string, owner?: Addr) {
    super(call, callId, owner ?? numberAddress(number));
    this.number = number;
  }

  /** What can be heard at the phone now. */
  get heard(): Heard {
    return this.listener?.heard ?? { loudness: 0, pitch: 0 };
  }

  override get shownNumber(): string {
    return this.number;
  }

  override introduce(filesAddress: string): Introduction {
    const [owner] = ownersOf(this.site, this.call.accountId, this.number);
    const { name, picture } = owner ? portraitOf(this.site, owner) : { name: '' };
    return { peer: numberAddress(this.number), callerId: callerId(name, picture && filesAddress + picture) };
  }

  override ring(): boolean {
    return this.ringUntil(() => this.call.answer(this));
  }

  /** For calls that start with this phone. `then` is called once it is answered. */
  ringFirst(then: () => void): void {
    const rings = this.ringUntil(() => {
      this.isConnected = true;
      then();
    });
    if (!rings) {
      this.call.end();
    }
    this.site.switchboard.later(RING_TIME, () => this.isConnected || this.call.end());
  }

  /** Starts a call from this phone. */
  pickUp(then: () => void): void {
    this.speak((media) => {
      media.say(tune(notes.phone));
      then();
    });
  }

  protected override onHear(): void {
    this.listener?.close();
    this.listener = this.heardVoice && new (studio().Listener)(this.heardVoice);
  }

  private ringUntil(answered: () => void): boolean {
    const habit = this.site.switchboard.phones.get(this.number) ?? 'answers';
    if (habit === 'answers') {
      this.site.switchboard.later(REACTION, () => this.pickUp(answered));
    }
    return habit !== 'busy';
  }
}
