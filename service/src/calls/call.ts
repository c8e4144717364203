import type { Addr, CallRecord, Id } from 'core-client';
import { newId } from '../ids.ts';
import { isCsg, isNumber } from '../messaging/addresses.ts';
import { notFound, Refusal } from '../refusal.ts';
import type { Site } from '../site.ts';
import { tune } from '../sound/tune.ts';
import { notes } from '../sound/tunes.ts';
import { type CallStory, writeCallLog } from './callLog.ts';
import type { PlayedMedia } from './media/playedMedia.ts';
import type { Recorder } from './media/recorder.ts';
import { type Side, soundOnly } from './side.ts';
import { studio } from './studio.ts';

/** People who ring at the same time, and the timeout in seconds. */
export interface Attempt {
  sides(call: Call, callId: Id): Side[];
  seconds: number;
}

/** Whom to call, one attempt after the other, until somebody answers. */
export interface Route {
  /** The address that the caller has called. */
  to: Addr;
  attempts: Attempt[];
}

/** A call between two sides, or one that waits for its other side. */
export class Call {
  readonly site: Site;
  readonly accountId: Id;
  readonly id: Id;
  readonly mode: CallRecord['call_mode'];
  isOver = false;
  /** The number that a phone outside the app has dialled. */
  dialledNumber = '';
  /** Whether the call is added to the conversation of the two afterwards. */
  isLogged = true;
  private calling: Side;
  private callee: Side | undefined;
  private ringing: Side[] = [];
  private attempts: Attempt[] = [];
  private stopWaiting = () => {};
  private music: PlayedMedia | undefined;
  private recorder: Recorder | undefined;
  private story: CallStory;

  constructor(
    site: Site,
    accountId: Id,
    caller: (call: Call) => Side,
    { id = newId(), mode = 'normal' }: { id?: Id; mode?: CallRecord['call_mode'] } = {},
  ) {
    this.site = site;
    this.accountId = accountId;
    this.id = id;
    this.mode = mode;
    this.calling = caller(this);
    this.story = { from: this.calling.jid, to: '' };
    site.switchboard.calls.add(this);
  }

  get caller(): Side {
    return this.calling;
  }

  /** Everybody in the call, with those who ring. */
  get sides(): Side[] {
    return [this.calling, ...(this.callee ? [this.callee] : []), ...this.ringing];
  }

  get answeredAt(): number | undefined {
    return this.story.answeredAt;
  }

  get isRecorded(): boolean {
    return this.recorder !== undefined;
  }

  get isAnybodyRinging(): boolean {
    return this.ringing.length > 0;
  }

  isRinging(side: Side): boolean {
    return this.ringing.includes(side);
  }

  otherThan(side: Side): Side | undefined {
    return side === this.calling ? this.callee : this.calling;
  }

  /** The address that this side has called, whoever has answered, or that of its caller. */
  partnerOf(side: Side): Addr {
    return side === this.calling ? this.story.to : this.calling.jid;
  }

  dial({ to, attempts }: Route, callId = this.id): void {
    if (this.isOver) {
      return;
    }
    this.story = { from: this.calling.jid, to };
    this.attempts = attempts;
    this.tryNext(callId);
  }

  /** This side can't or won't answer, but others may still ring. */
  refuse(side: Side): void {
    if (!this.isRinging(side)) {
      return;
    }
    this.ringing = this.ringing.filter((one) => one !== side);
    if (!this.ringing.length) {
      this.tryNext(side.callId);
    }
  }

  /** Ends the call. If others still ring, declining only stops the own ringing. */
  hangUp(side: Side): void {
    if (this.isRinging(side) && this.ringing.length > 1) {
      side.stopRinging();
      this.refuse(side);
    } else {
      this.end();
    }
  }

  /**
   * Race: two people who call each other at the same time share the call that was first. Calling back counts as
   * answering it.
   */
  meet(other: Call): void {
    const side = other.caller;
    other.isOver = true;
    this.site.switchboard.calls.delete(other);
    side.call = this;
    // In this order: the device has to know that it is in a call before its ringing is stopped.
    side.onAnswered();
    this.take(side);
    this.answer(side);
  }

  /** From now on nobody else can answer. Race: it is called before anything that takes time. */
  take(side: Side): void {
    this.stopWaiting();
    const others = this.ringing.filter((one) => one !== side);
    this.ringing = [];
    this.callee = side;
    for (const other of others) {
      other.stopRinging();
    }
  }

  answer(side: Side): void {
    if (this.isOver) {
      return;
    }
    if (this.callee !== side) {
      this.take(side);
    }
    this.story.isMissed = side.isStandIn;
    if (isCsg(this.story.to)) {
      this.story.to = side.jid;
    }
    this.calling.isConnected = true;
    side.isConnected = true;
    for (const one of [this.calling, side]) {
      this.holdOthersOf(one);
    }
    this.join();
    this.calling.onAnswered();
    this.tell('kv:call:call-answered', this.calling, ...(side.isHolding ? [] : [side]));
  }

  /** The callee puts a ringing call on hold: the caller hears music until the callee comes back. */
  park(side: Side): void {
    this.take(side);
    side.stopRinging();
    side.isHolding = true;
    this.answer(side);
    this.tell('kv:call:call-held', side);
  }

  hold(side: Side): void {
    if (this.isRinging(side)) {
      this.park(side);
      return;
    }
    if (!side.isConnected) {
      throw new Refusal('Nobody has answered yet.');
    }
    side.isHolding = true;
    this.join();
    this.tell('kv:call:call-held', side);
  }

  resume(side: Side): void {
    side.isHolding = false;
    this.holdOthersOf(side);
    this.join();
    this.tell('kv:call:call-unheld', side);
  }

  /** Transfers the other side to somebody else. */
  handOver(side: Side, route: Route): void {
    const other = this.otherThan(side);
    if (other?.jid === route.to) {
      throw new Refusal('That is who calls.');
    }
    if (this.isRinging(side)) {
      this.take(side);
      this.callee = undefined;
      side.stopRinging();
    } else {
      if (!other || !side.isConnected) {
        throw new Refusal('Nobody has answered yet.');
      }
      if (other.isMachine) {
        throw new Refusal('Only people can be handed on.');
      }
      side.leave();
      this.finishStory();
      this.calling = other;
      this.callee = undefined;
      this.join();
    }
    this.tell('kv:call:call-transferred', side);
    this.dial(route, newId());
  }

  record(): void {
    if (!this.callee || !this.answeredAt) {
      throw new Refusal('Nobody has answered yet.');
    }
    this.recorder ??= new (studio().Recorder)();
    this.join();
  }

  /** Saves what `side` has recorded, such as a voicemail. */
  keepMessage(message: Uint8Array | undefined): void {
    this.story.message = message;
  }

  end(): void {
    if (this.isOver) {
      return;
    }
    this.isOver = true;
    this.stopWaiting();
    this.site.switchboard.calls.delete(this);
    const sides = this.sides;
    for (const side of this.ringing) {
      side.stopRinging();
    }
    this.calling.leave();
    this.callee?.leave();
    this.music?.close();
    this.tell('kv:call:call-disconnected', ...sides);
    this.finishStory();
  }

  /** Connects the sound and video of both sides, according to the call's current state. */
  join(): void {
    const sides = this.callee ? [this.calling, this.callee] : [this.calling];
    const isTalk = sides.length === 2 && sides.every((side) => side.isConnected && !side.isHolding);
    if (isTalk) {
      this.story.answeredAt ??= this.site.now();
    }
    const isWaiting = (side: Side) =>
      !isTalk && side.isConnected && !side.isHolding && !side.isMachine && side.media !== undefined;
    this.playMusic(sides.some(isWaiting));
    for (const side of sides) {
      const other = isTalk ? this.otherThan(side) : undefined;
      side.media?.hear(isWaiting(side) ? this.music?.voice : other?.media?.voice);
      side.media?.see(other?.media);
      side.onPeerSends(other?.sends ?? soundOnly);
    }
    const heard = sides.filter((side) => !side.isHolding).flatMap((side) => side.media?.voice ?? []);
    this.recorder?.follow(heard);
  }

  /** A user can speak in only one call at a time, also with several devices. */
  private holdOthersOf(side: Side): void {
    // A number may belong to many people.
    if (side.isHolding || side.isMachine || isNumber(side.jid)) {
      return;
    }
    const isTheirs = ({ jid, isConnected, isHolding }: Side) => jid === side.jid && isConnected && !isHolding;
    for (const call of this.site.switchboard.calls) {
      const other = call === this ? undefined : call.sides.find(isTheirs);
      if (other) {
        call.hold(other);
      }
    }
  }

  private playMusic(isWanted: boolean): void {
    if (isWanted) {
      this.music ??= new (studio().PlayedMedia)().say(tune(notes.hold));
    } else {
      this.music?.close();
      this.music = undefined;
    }
  }

  private tryNext(callId: Id): void {
    this.stopWaiting();
    const attempt = this.attempts.shift();
    if (!attempt) {
      this.end();
      return;
    }
    this.ringing = attempt.sides(this, callId).filter((side) => this.calling.canCall(side));
    this.ringing = this.ringing.filter((side) => side.ring());
    if (!this.ringing.length) {
      this.tryNext(callId);
      return;
    }
    this.calling.onRinging();
    this.stopWaiting = this.site.switchboard.later(attempt.seconds * 1000, () => {
      for (const side of this.ringing) {
        side.stopRinging();
      }
      this.ringing = [];
      this.tryNext(callId);
    });
  }

  private finishStory(): void {
    const recording = this.recorder?.finish();
    this.recorder = undefined;
    const { to } = this.story;
    if ((this.isLogged || recording) && to && !isCsg(to)) {
      writeCallLog(this.site, this.accountId, this.id, { ...this.story, recording });
    }
  }

  private tell(
    name: `kv:call:call-${'answered' | 'held' | 'unheld' | 'disconnected' | 'transferred'}`,
    ...sides: Side[]
  ): void {
    const { connections } = this.site;
    for (const { jid, callId } of sides) {
      connections.tell(connections.of([jid]), name, { call_id: callId, status: 'success' });
    }
  }
}

/** A ringing call from `from` to `to`. */
export function ringingCall({ switchboard }: Site, from: Addr, to: Addr): Call | undefined {
  return [...switchboard.calls].find(
    (call) => call.caller.jid === from && call.sides.some((side) => side.jid === to && call.isRinging(side)),
  );
}

export function isInUse({ switchboard }: Site, callId: Id): boolean {
  return [...switchboard.calls].some(({ sides }) => sides.some((side) => side.callId === callId));
}

/** The call that this person knows by this id, and their side of it. */
export function sideOf(site: Site, jid: Addr, callId: Id): Side | undefined {
  for (const call of site.switchboard.calls) {
    const side = call.sides.find((one) => one.jid === jid && one.callId === callId);
    if (side) {
      return side;
    }
  }
  return undefined;
}

export function sideFor(site: Site, jid: Addr, callId: Id): Side {
  const side = sideOf(site, jid, callId);
  if (!side) {
    throw notFound('call');
  }
  return side;
}
