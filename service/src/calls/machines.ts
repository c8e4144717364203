/*
 * Lets the service itself be a side of a call, to take messages, record greetings and play voice
 * menus. Once the call is answered or joined, `run` plays its sounds in turn, and the last of them
 * may start a recording. `leave` collects that recording before it hands over to the base class.
 */
import type { Addr, Id } from 'core-client';
import { localPart, numberAddress } from '../messaging/addresses.ts';
import { greetingOf, keepGreeting } from '../people/greetings.ts';
import { tune } from '../sound/tune.ts';
import { notes } from '../sound/tunes.ts';
import type { Call } from './call.ts';
import type { PlayedMedia } from './media/playedMedia.ts';
import type { Recorder } from './media/recorder.ts';
import { voicemailNumber } from './numbers.ts';
import { PlayedSide } from './playedSide.ts';
import { callerId, type Introduction } from './side.ts';
import { studio } from './studio.ts';
import { voiceApps } from './voiceApps.ts';

/** A shorter recording is taken for an accident. */
const SHORTEST_SECONDS = 0.5;

/** A part of the service that answers calls at once. */
abstract class Machine extends PlayedSide {
  override readonly isMachine = true;
  private recorder: Recorder | undefined;

  override introduce(): Introduction {
    return { peer: this.jid, callerId: callerId('Voicemail') };
  }

  override ring(): boolean {
    this.speak((media) => {
      this.call.answer(this);
      this.run(media);
    });
    return true;
  }

  protected abstract run(media: PlayedMedia): void;

  /**
   * Without a voice the recorder follows an empty list, and picks the voice up when this is called
   * again.
   */
  protected override onHear(): void {
    this.recorder?.follow(this.heardVoice ? [this.heardVoice] : []);
  }

  protected record(): void {
    this.recorder = new (studio().Recorder)();
    // The voice may have arrived before there was a recorder, so it is connected here as well.
    this.onHear();
  }

  /** The recording since `record`, as a WAV file. */
  protected takeRecording(): Uint8Array | undefined {
    const recorder = this.recorder;
    // Cleared first, so a second call yields nothing.
    this.recorder = undefined;
    // 0.4 seconds are dropped, 0.5 are kept. The recorder is finished in both cases.
    const isSomething = recorder && recorder.seconds >= SHORTEST_SECONDS;
    const recording = recorder?.finish();
    return isSomething ? recording : undefined;
  }
}

/** Takes a message when nobody has answered. */
export class Voicemail extends Machine {
  override readonly isStandIn = true;
  private readonly owner: Addr;

  constructor(call: Call, callId: Id, owner: Addr) {
    super(call, callId, '');
    this.owner = owner;
  }

  protected override run(media: PlayedMedia): void {
    const greeting = greetingOf(this.site, localPart(this.owner));
    // Recording starts after the beep, so a caller who hangs up during the greeting leaves no
    // recording.
    media.say(greeting, () => media.say(tune(notes.beep), () => this.record()));
  }

  override leave(): void {
    this.call.keepMessage(this.takeRecording());
    super.leave();
  }
}

/** Calls a user to record the greeting of their voicemail. */
export class GreetingRecorder extends Machine {
  constructor(call: Call, callId: Id) {
    super(call, callId, numberAddress(voicemailNumber));
  }

  /**
   * Here the service is the caller, so it joins the call that the user has answered instead of
   * answering it.
   */
  override onAnswered(): void {
    this.speak((media) => {
      this.call.join();
      this.run(media);
    });
  }

  protected override run(media: PlayedMedia): void {
    media.say(tune(notes.recordingHelp), () => media.say(tune(notes.beep), () => this.record()));
  }

  override leave(): void {
    const recording = this.takeRecording();
    const user = this.call.otherThan(this);
    // Without a long enough recording the former greeting stays.
    if (recording && user) {
      keepGreeting(this.site, localPart(user.jid), recording);
    }
    super.leave();
  }
}

/** One of the company's voice menus. */
export class VoiceApp extends Machine {
  private readonly appId: Id;

  constructor(call: Call, callId: Id, appId: Id) {
    super(call, callId, '');
    this.appId = appId;
  }

  protected override run(media: PlayedMedia): void {
    const app = voiceApps.find(({ app_id }) => app_id === this.appId);
    // An unknown id, or an app without a text, gets just a beep.
    media.say(tune(app?.says ?? notes.beep));
  }
}
