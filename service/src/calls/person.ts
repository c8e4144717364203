import type { Addr, Id } from 'core-client';
import type { MediaOffer, SentMedia } from 'core-client/calls/signals';
import type { Connection } from '../connections.ts';
import { smsNumberOf } from '../letters.ts';
import { callSettingsOf } from '../people/callSettings.ts';
import { portraitOf, userAt } from '../people/people.ts';
import { Refusal } from '../refusal.ts';
import { isSessionOpen } from '../sessions/sessions.ts';
import type { Call } from './call.ts';
import type { DeviceMedia } from './media/deviceMedia.ts';
import { callerId, type Introduction, Side, soundOnly } from './side.ts';
import { openStudio } from './studio.ts';

/**
 * A device whose link was lost still counts as present if its last packet came less than this many milliseconds ago.
 */
const SILENCE = 2_000;

/** Timeout for connecting a device's media, in milliseconds. */
const CONNECT_TIME = 15_000;

/** Timeout for silent media. Until then the device may connect again from another network. */
const LONGEST_SILENCE = 40_000;

/** In milliseconds; shorter than the app's own timeout. */
const CALL_BACK_TIME = 20_000;

/** A user or guest with all their devices. The one that answers has the media. */
export class Person extends Side {
  /** The device with the media. */
  private device: Connection | undefined;
  private offer: Omit<MediaOffer, 'callId'> | undefined;
  private isDeviceLost = false;
  private ringing = false;
  private onBack = () => {};
  private sentByPeer = soundOnly;

  constructor(call: Call, callId: Id, jid: Addr, device?: Connection) {
    super(call, callId, jid);
    this.device = device;
  }

  private get links(): Connection[] {
    return this.device ? [this.device] : [];
  }

  override ring(): boolean {
    const links = this.site.connections.of([this.jid]);
    this.ringing = links.length > 0;
    for (const link of links) {
      this.ringOn(link);
    }
    return this.ringing;
  }

  /** Also called for a device that comes online while the others ring. */
  ringOn(link: Connection): void {
    if (!this.ringing) {
      return;
    }
    // The call may come from a transfer, whose new partner hasn't answered yet.
    const other = this.call.otherThan(this) ?? this.call.sides.find((side) => side !== this)!;
    const introduction = other.introduce(link.filesAddress);
    const chosen = this.chosenCallerId;
    this.site.connections.signal([link], 'call:incoming', {
      callId: this.callId,
      ...introduction,
      ...(chosen && { callerId: callerId(chosen) }),
    });
  }

  /** What the user wants to see instead of the caller's name when a phone calls. */
  private get chosenCallerId(): string | undefined {
    const user = userAt(this.site, this.jid);
    if (!user || !this.call.dialledNumber) {
      return undefined;
    }
    const { show } = callSettingsOf(this.site, user.id).incoming.first_action;
    if (show === 'called') {
      return this.call.dialledNumber;
    }
    if (show === 'none') {
      return 'Hidden number';
    }
    return show === 'caller' ? undefined : show || undefined;
  }

  override get shownNumber(): string {
    const user = userAt(this.site, this.jid);
    if (!user) {
      return '';
    }
    const { show } = callSettingsOf(this.site, user.id).outgoing;
    if (show === 'auto') {
      return smsNumberOf(this.site, user.account_id);
    }
    return show === 'none' ? '' : show;
  }

  override introduce(filesAddress: string): Introduction {
    const { name, picture } = portraitOf(this.site, this.jid);
    return {
      peer: this.device?.fullAddress.full ?? this.jid,
      callerId: callerId(name, picture && filesAddress + picture),
    };
  }

  override stopRinging(): void {
    if (!this.ringing) {
      return;
    }
    this.ringing = false;
    const others = this.site.connections.of([this.jid], this.device);
    this.site.connections.signal(others, 'call:terminated', this.callId);
  }

  override onRinging(): void {
    this.site.connections.signal(this.links, 'call:ringing', this.callId);
  }

  override onAnswered(): void {
    this.site.connections.signal(this.links, 'call:accepted', this.callId);
  }

  override onPeerSends(sends: SentMedia): void {
    const before = this.sentByPeer;
    this.sentByPeer = sends;
    if (sends.audio !== before.audio || sends.video !== before.video) {
      this.site.connections.signal(this.links, 'call:peer-sends', this.callId, sends);
    }
  }

  override leave(): void {
    super.leave();
    this.stopRinging();
    this.site.connections.signal(this.links, 'call:terminated', this.callId);
  }

  isOn(device: Connection): boolean {
    return this.device === device;
  }

  get isRinging(): boolean {
    return this.ringing;
  }

  get hasDevice(): boolean {
    return this.device !== undefined;
  }

  /** Moves the call to this device. */
  moveTo(device: Connection): void {
    this.device = device;
    this.isDeviceLost = false;
    this.stopRinging();
  }

  /** Duplicate: whether the device repeats its request, since the answer was lost. */
  hasOffered(sdp: string): boolean {
    return this.offer?.sdp === sdp;
  }

  /** Yields the answer to the device's offer. */
  async connect(offer: Omit<MediaOffer, 'callId'>): Promise<string> {
    const { sdp, sends } = offer;
    this.offer = offer;
    this.sends = sends;
    const { DeviceMedia } = await openStudio();
    const [media, answer] = await DeviceMedia.open(sdp, this.site.settings.host);
    if (!this.isInCall) {
      media.close();
      throw new Refusal('The call is over.', 410);
    }
    if (this.offer !== offer) {
      media.close();
    } else {
      this.media?.close();
      this.media = media;
      this.watch(media);
    }
    return answer;
  }

  /** Ends the call when the device can't reach the service's media, or has lost them for too long. */
  private watch(media: DeviceMedia): void {
    this.site.switchboard.later(CONNECT_TIME, () => {
      if (this.media !== media) {
        return;
      }
      if (media.isConnected && media.silentFor < LONGEST_SILENCE) {
        this.watch(media);
      } else {
        this.call.end();
      }
    });
  }

  /** Rings again for a call that was put on hold while it rang. Fails when nobody answers. */
  callBack(): Promise<void> {
    if (!this.ring()) {
      throw new Refusal('None of your devices is online.');
    }
    return new Promise((resolve, reject) => {
      const giveUp = this.site.switchboard.later(CALL_BACK_TIME, () => {
        this.stopRinging();
        reject(new Refusal('You have not answered.'));
      });
      this.onBack = () => {
        giveUp();
        resolve();
      };
    });
  }

  /** Resumes the call on the device that has answered. */
  comeBack(): void {
    this.call.resume(this);
    this.onBack();
  }

  get peerSends(): SentMedia {
    return this.sentByPeer;
  }

  /** Repeats the latest events for a device that may have missed them. */
  tellAgain(): void {
    if (this.isConnected) {
      this.site.connections.signal(this.links, 'call:accepted', this.callId);
      this.site.connections.signal(this.links, 'call:peer-sends', this.callId, this.sentByPeer);
    } else if (this.call.isAnybodyRinging) {
      this.onRinging();
    }
  }

  /** The device's link is closed. Its call only waits for it if the device may come back. */
  onDeviceLost(hasLeft: boolean): void {
    const device = this.device;
    this.isDeviceLost = true;
    const isSignedIn = () => device?.caller && isSessionOpen(this.site, device.caller.sessionId);
    if (hasLeft || !isSignedIn()) {
      this.call.end();
      return;
    }
    this.site.switchboard.later(this.site.settings.callPatienceSeconds * 1000, () => {
      if (!this.isDeviceLost || this.call.isOver) {
        return;
      }
      if (this.media && this.media.silentFor < SILENCE) {
        this.onDeviceLost(false);
      } else {
        this.call.end();
      }
    });
  }
}
