import { crc32 } from 'node:zlib';
import type { Addr, ConferenceMember, Id } from 'core-client';
import { newId } from '../ids.ts';
import { conferenceAddress, isCustomer } from '../messaging/addresses.ts';
import { addressFor, type Conversation } from '../messaging/conversations.ts';
import { signature } from '../sessions/tokens.ts';
import type { Site } from '../site.ts';
import type { Call, Route } from './call.ts';
import { writeCallLog } from './callLog.ts';
import type { Mixer, Seat } from './media/mixer.ts';
import { Person } from './person.ts';
import { Phone } from './phone.ts';
import { callerId, type Introduction, Side } from './side.ts';
import type { Studio } from './studio.ts';

/** The PIN with which anybody can join by phone. */
export function pinOf(site: Site, conversationId: Id): string {
  return String(crc32(signature(site.key, `conference ${conversationId}`)) % 1_000_000).padStart(6, '0');
}

/** The members of a group's call. It starts with the first of them. */
export class Conference {
  readonly site: Site;
  readonly conversation: Conversation;
  private readonly places = new Set<ConferencePlace>();
  private readonly starter: Addr;
  /** When the second member has joined. Until then it is a missed call. */
  private answeredAt: number | undefined;
  private mixer: Mixer | undefined;

  constructor(site: Site, conversation: Conversation, starter: Addr) {
    this.site = site;
    this.conversation = conversation;
    this.starter = starter;
  }

  get members(): ConferencePlace[] {
    return [...this.places];
  }

  openSeat({ Mixer }: Studio): Seat {
    this.mixer ??= new Mixer();
    return this.mixer.join();
  }

  onJoined(place: ConferencePlace): void {
    const { site, conversation } = this;
    site.switchboard.conferences.set(conversation.id, this);
    const former = this.placeOf(place.id);
    this.places.add(place);
    if (this.members.some(({ id }) => id !== place.id)) {
      this.answeredAt ??= site.now();
    }
    if (former) {
      place.follow(former);
    } else {
      this.tell('kv:call:participant-joined', place);
    }
    // Duplicate: a member who joins with another device leaves with the first, and no longer rings.
    const { jid } = place.member;
    for (const call of callsInto(site, conversation.id)) {
      if (call !== place.call && call.sides.some((side) => side.jid === jid)) {
        call.end();
      }
    }
  }

  onLeft(place: ConferencePlace): void {
    if (!this.places.delete(place)) {
      return;
    }
    if (!this.placeOf(place.id)) {
      this.tell('kv:call:participant-left', place);
    }
    const { site, conversation } = this;
    if (!this.places.size) {
      site.switchboard.conferences.delete(conversation.id);
      writeCallLog(site, conversation.account_id, newId(), {
        from: this.starter,
        to: conferenceAddress(conversation.id),
        answeredAt: this.answeredAt,
      });
    }
    endWithoutTalk(site, conversation.id);
  }

  private placeOf(memberId: string): ConferencePlace | undefined {
    return this.members.find(({ id }) => id === memberId);
  }

  tell(name: `kv:call:participant-${'joined' | 'left' | 'muted' | 'unmuted'}`, place: ConferencePlace): void {
    const { connections } = this.site;
    const conversationId = this.conversation.id;
    // Race: a member who is just answering has loaded the list of members already, and needs the event as well.
    const sides = callsInto(this.site, conversationId).flatMap((call) => call.sides);
    const everybody = [place.member, ...sides].map(({ jid }) => jid);
    const { conf_participant_id: participantId, conf_participant_type: participantType } = place.record;
    connections.tell(connections.of(everybody), name, { conversationId, participantId, participantType });
  }
}

/** The conference as the other side of each member's call. */
export class ConferencePlace extends Side {
  override readonly isMachine = true;
  readonly conversation: Conversation;
  private readonly starter: Addr;
  private conference: Conference | undefined;
  private mutedBy = new Set<'admin' | 'member'>();
  private seat: Seat | undefined;

  /** `starter`: the person who starts the conference if nobody is in it yet. */
  constructor(call: Call, callId: Id, conversation: Conversation, starter: Addr) {
    super(call, callId, conferenceAddress(conversation.id));
    this.conversation = conversation;
    this.starter = starter;
    call.isLogged = false;
  }

  get member(): Side {
    return this.call.otherThan(this)!;
  }

  /** The id by which the other members know this one. */
  get id(): string {
    const { member } = this;
    return member instanceof Phone ? member.number : member.jid;
  }

  /** A member who has put the call on hold while it rang has no device in it. */
  get isTalking(): boolean {
    return !(this.member instanceof Person) || this.member.hasDevice;
  }

  get record(): ConferenceMember {
    const { id, member } = this;
    const isPhone = member instanceof Phone;
    return {
      conf_participant_id: id,
      conf_participant_type: isPhone ? 'phonenumber' : isCustomer(id) ? 'participant' : 'user',
      admin_mute: this.mutedBy.has('admin') ? 'yes' : 'no',
      participant_mute: this.mutedBy.has('member') ? 'yes' : 'no',
    };
  }

  /** `by`: the person who has muted the member. */
  mute(by: Addr): void {
    this.mutedBy.add(by === this.member.jid ? 'member' : 'admin');
    this.onMuted();
  }

  unmute(): void {
    this.mutedBy.clear();
    this.onMuted();
  }

  /** Replaces the member's former place. */
  follow(former: ConferencePlace): void {
    this.mutedBy = former.mutedBy;
    this.applyMute();
  }

  override introduce(): Introduction {
    const { conversation } = this;
    return { peer: `team.${addressFor(conversation, '')}`, callerId: callerId(conversation.name) };
  }

  /**
   * Duplicate: not for a member who is in the conference, or rings already, since two people may call the group at the
   * same time.
   */
  override canCall(other: Side): boolean {
    const calls = callsInto(this.site, this.conversation.id);
    return super.canCall(other) && !calls.some(({ sides }) => sides.some(({ jid }) => jid === other.jid));
  }

  override ring(): boolean {
    this.takeSeat(() => this.call.answer(this));
    return true;
  }

  /** A person who was called into the conference has answered. */
  override onAnswered(): void {
    this.takeSeat(() => this.call.join());
  }

  override leave(): void {
    this.conference?.onLeft(this);
    super.leave();
  }

  private takeSeat(then: () => void): void {
    this.site.switchboard.inStudio((studio) => {
      if (!this.isInCall) {
        return;
      }
      const { conversation, site } = this;
      // Race: only now, since the running conference may have ended meanwhile, and a new one started.
      const running = site.switchboard.conferences.get(conversation.id);
      const conference = running ?? new Conference(site, conversation, this.starter);
      this.conference = conference;
      this.seat = conference.openSeat(studio);
      this.media = this.seat;
      then();
      conference.onJoined(this);
    });
  }

  private onMuted(): void {
    this.applyMute();
    const isMuted = this.mutedBy.size > 0;
    this.conference?.tell(isMuted ? 'kv:call:participant-muted' : 'kv:call:participant-unmuted', this);
  }

  private applyMute(): void {
    if (this.seat) {
      this.seat.isMuted = this.mutedBy.size > 0;
    }
  }
}

/** The calls of all members, including those who are joining or ringing. */
function callsInto({ switchboard }: Site, conversationId: Id): Call[] {
  const isPlace = (side: Side) => side instanceof ConferencePlace && side.conversation.id === conversationId;
  return [...switchboard.calls].filter(({ sides }) => sides.some(isPlace));
}

/** Ends the calls of those who still ring or have put it on hold, when nobody is left to talk to. */
export function endWithoutTalk(site: Site, conversationId: Id): void {
  const conference = site.switchboard.conferences.get(conversationId);
  if (conference?.members.some(({ isTalking }) => isTalking)) {
    return;
  }
  for (const call of callsInto(site, conversationId)) {
    if (call.caller instanceof ConferencePlace) {
      call.end();
    }
  }
}

export function routeToConference(conversation: Conversation, starter: Addr): Route {
  return {
    to: conferenceAddress(conversation.id),
    attempts: [
      { seconds: 10, sides: (call, callId) => [new ConferencePlace(call, callId, conversation, starter)] },
    ],
  };
}
