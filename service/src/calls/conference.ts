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
import { Phone } from './phone.ts';
import { callerId, type Introduction, Side } from './side.ts';
import type { Studio } from './studio.ts';

/** With it anybody can come in by phone. */
export function pinOf(site: Site, conversationId: Id): string {
  return String(crc32(signature(site.key, `conference ${conversationId}`)) % 1_000_000).padStart(6, '0');
}

/** Everybody of a group who talks at the moment. */
export class Conference {
  readonly site: Site;
  readonly conversation: Conversation;
  readonly #members = new Set<ConferencePlace>();
  readonly #starter: Addr;
  #startedAt = 0;
  #mixer: Mixer | undefined;

  constructor(site: Site, conversation: Conversation, starter: Addr) {
    this.site = site;
    this.conversation = conversation;
    this.#starter = starter;
  }

  get members(): ConferencePlace[] {
    return [...this.#members];
  }

  openSeat({ Mixer }: Studio): Seat {
    this.#mixer ??= new Mixer();
    return this.#mixer.join();
  }

  onJoined(place: ConferencePlace): void {
    if (!this.#members.size) this.#startedAt = this.site.now();
    this.#members.add(place);
    this.tell('kv:call:participant-joined', place);
  }

  onLeft(place: ConferencePlace): void {
    if (!this.#members.delete(place)) return;
    this.tell('kv:call:participant-left', place);
    if (this.#members.size) return;
    const { calls, conferences } = this.site.switchboard;
    conferences.delete(this.conversation.id);
    // Nobody is left to talk to for those who are still being called.
    for (const call of calls) if (this.#has(call.caller)) call.end();
    writeCallLog(this.site, this.conversation.account_id, newId(), {
      from: this.#starter,
      to: conferenceAddress(this.conversation.id),
      answeredAt: this.#startedAt,
    });
  }

  #has(side: Side): boolean {
    return side instanceof ConferencePlace && side.conference === this;
  }

  tell(name: `kv:call:participant-${'joined' | 'left' | 'muted' | 'unmuted'}`, place: ConferencePlace): void {
    const { connections, switchboard } = this.site;
    // Whoever is just answering has the list of members already, and would never hear of this otherwise.
    const calls = [...switchboard.calls].filter(({ sides }) => sides.some((side) => this.#has(side)));
    const everybody = [place.member, ...calls.flatMap(({ sides }) => sides)].map(({ jid }) => jid);
    const { conf_participant_id: participantId, conf_participant_type: participantType } = place.record;
    const conversationId = this.conversation.id;
    connections.tell(connections.of(everybody), name, { conversationId, participantId, participantType });
  }
}

/** The conference as the other side of each member's call. */
export class ConferencePlace extends Side {
  override readonly isMachine = true;
  readonly conference: Conference;
  #mutedBy = new Set<'admin' | 'member'>();
  #seat: Seat | undefined;

  constructor(call: Call, callId: Id, conference: Conference) {
    super(call, callId, conferenceAddress(conference.conversation.id));
    this.conference = conference;
    call.isLogged = false;
  }

  get member(): Side {
    return this.call.otherThan(this)!;
  }

  get record(): ConferenceMember {
    const { member } = this;
    const isPhone = member instanceof Phone;
    return {
      conf_participant_id: isPhone ? member.number : member.jid,
      conf_participant_type: isPhone ? 'phonenumber' : isCustomer(member.jid) ? 'participant' : 'user',
      admin_mute: this.#mutedBy.has('admin') ? 'yes' : 'no',
      participant_mute: this.#mutedBy.has('member') ? 'yes' : 'no',
    };
  }

  /** `by`: who has asked for it. */
  mute(by: Addr): void {
    this.#mutedBy.add(by === this.member.jid ? 'member' : 'admin');
    this.#onMuted();
  }

  unmute(): void {
    this.#mutedBy.clear();
    this.#onMuted();
  }

  override introduce(): Introduction {
    const { conversation } = this.conference;
    return { peer: `team.${addressFor(conversation, '')}`, callerId: callerId(conversation.name) };
  }

  override ring(): boolean {
    this.#takeSeat(() => this.call.answer(this));
    return true;
  }

  /** Somebody who was called into the conference has answered. */
  override onAnswered(): void {
    this.#takeSeat(() => this.call.join());
  }

  override leave(): void {
    this.conference.onLeft(this);
    super.leave();
  }

  #takeSeat(then: () => void): void {
    this.site.switchboard.inStudio((studio) => {
      if (!this.isInCall) return;
      this.#seat = this.conference.openSeat(studio);
      this.media = this.#seat;
      then();
      this.conference.onJoined(this);
    });
  }

  #onMuted(): void {
    const isMuted = this.#mutedBy.size > 0;
    if (this.#seat) this.#seat.isMuted = isMuted;
    this.conference.tell(isMuted ? 'kv:call:participant-muted' : 'kv:call:participant-unmuted', this);
  }
}

/** The group's running conference, or a new one. */
export function conferenceOf(site: Site, conversation: Conversation, starter: Addr): Conference {
  const { conferences } = site.switchboard;
  const running = conferences.get(conversation.id) ?? new Conference(site, conversation, starter);
  conferences.set(conversation.id, running);
  return running;
}

export function routeToConference(conference: Conference): Route {
  return {
    to: conferenceAddress(conference.conversation.id),
    attempts: [{ seconds: 10, sides: (call, callId) => [new ConferencePlace(call, callId, conference)] }],
  };
}
