/*
 * Builds the one-to-one conversations of the two developer accounts: chats with each colleague,
 * calls between the two, text messages and a chat with a customer. `dialogue` gives the lines of a
 * script their authors and times, and `beginChat` hands the conversation and its lines to the
 * shared `Story`. Calls and text messages are ordinary lines with a channel and extra data. The
 * team has to be seeded before, as a colleague's phone number is looked up here.
 */
import type { Addr } from 'core-client';
import { keepFile } from '../files/files.ts';
import { customerAddress, numberAddress, userAddress } from '../messaging/addresses.ts';
import { phonesOf } from '../people/people.ts';
import type { Site } from '../site.ts';
import { tune } from '../sound/tune.ts';
import { wavOf } from '../sound/wav.ts';
import { chats } from './chats.ts';
import { accountId } from './seedPeople.ts';
import { yearBetween } from './seedYear.ts';
import { type Story, type StoryLine, timesBefore } from './story.ts';
import { team } from './team.ts';

const colleagues = team.map(([id]) => id).filter((id) => id !== 'admin' && id !== 'agent');

/** The first conversations are of today, the last ones of months ago. */
const ageOf = (place: number) => 0.3 + place ** 1.9 / 1.4;

/**
 * The conversation begins a second before its first line, or before now if it has none. `then` is
 * passed on to the story for work that belongs to the conversation, such as keeping its files.
 */
function beginChat(
  site: Site,
  story: Story,
  id: string,
  people: [Addr, Addr],
  lines: StoryLine[],
  then?: () => void,
) {
  const members = people.map((jid) => ({ jid, affiliation: 'member' as const }));
  // Sorted, so that the same two people give the same value whoever began.
  const pair = people.toSorted().join(' ');
  const at = (lines[0]?.at ?? site.now()) - 1000;
  story.begin(at, { id, account_id: accountId, kind: 'chat', creator: people[0], pair }, members, then);
  story.tell(id, lines);
}

/** `lines` as in chats.ts. */
function dialogue(site: Site, lines: string[], people: [Addr, Addr], ago: number): StoryLine[] {
  // The gaps run through 1, 3, 5, 2, 4 and start again, which looks uneven but doesn't change
  // between runs.
  const times = timesBefore(
    site.now(),
    ago,
    lines.map((_, index) => 1 + ((index * 7) % 5)),
  );
  // Starts at 1 because a line without a plus flips it first, so `people[0]` opens the dialogue. A
  // leading plus keeps the previous speaker and is cut off: `Hi`, `+There?`, `Yes` come from
  // persons 0, 0 and 1.
  let speaker = 1;
  return lines.map((line, index) => {
    if (!line.startsWith('+')) {
      speaker = 1 - speaker;
    }
    return { author: people[speaker]!, body: line.replace(/^\+/, ''), at: times[index]! };
  });
}

export function seedChats(site: Site, story: Story): void {
  const admin = userAddress('admin');
  const agent = userAddress('agent');
  colleagues.forEach((id, place) => {
    const colleague = userAddress(id);
    const lines = chats[place % chats.length]!;
    beginChat(
      site,
      story,
      `admin-${id}`,
      [colleague, admin],
      dialogue(site, lines, [colleague, admin], ageOf(place)),
    );
    // Seventeen places further on, wrapping round, so that a colleague doesn't write the same to
    // both accounts.
    const others = chats[(place + 17) % chats.length]!;
    // Steps of five mix the order, so this list isn't sorted like the other one. No two colleagues
    // share an age unless their number is a multiple of five.
    const ago = ageOf((place * 5) % colleagues.length) + 0.7;
    const newest = dialogue(site, others, [colleague, agent], ago);
    const earlier = id === 'klara' ? yearBetween(site, ['klara', 'agent'], { rhythm: 3 }) : [];
    // Older lines are kept only up to the start of the newest dialogue, so times don't run
    // backwards where the two meet.
    beginChat(
      site,
      story,
      `agent-${id}`,
      [colleague, agent],
      [...earlier.filter(({ at }) => at < newest[0]!.at), ...newest],
    );
  });
  seedCalls(site, story, admin, agent);
  const florist = [
    'Hi, this is the florist. Which colour for Saturday?',
    'White and green, please!',
    'Noted 🌿',
  ];
  seedTextMessages(site, story, 'agent-florist', '+46701740699', florist, 12);
  // The user sees these in one merge view with their chat.
  const onTheRoad = ['Tram is stuck, can you open the shop?', 'On my way 🚲', 'You save my day!'];
  seedTextMessages(site, story, 'agent-klara-texts', phonesOf(site, 'klara')[0]!.phnum, onTheRoad, 1500);
  const guest = customerAddress('c-okonkwo');
  const welcome = ['Hi Chidi, here we can talk about the new menu.', 'Thank you! I’ve just joined 👋'];
  beginChat(site, story, 'agent-okonkwo', [agent, guest], dialogue(site, welcome, [agent, guest], 20));
}

/** Calls between the two accounts for developers, with a recording and a voicemail. */
function seedCalls(site: Site, story: Story, admin: Addr, agent: Addr): void {
  // Five gaps give five times; the cast says so, since the type of an array doesn't tell its
  // length.
  const [first, second, third, fourth, fifth] = timesBefore(site.now(), 0.15, [0, 55, 4, 30, 2]) as [
    number,
    number,
    number,
    number,
    number,
  ];
  const call = (at: number, author: Addr, data: StoryLine['data']): StoryLine => ({
    author,
    body: '',
    channel: 'call',
    at,
    data: { from_jid: author, to_jid: author === admin ? agent : admin, ...data },
  });
  beginChat(
    site,
    story,
    'admin-agent',
    [agent, admin],
    [
      { author: agent, body: 'Can we talk about the staffing for December?', at: first },
      call(second, admin, {
        call_id: 'call-1',
        call_duration: 754,
        log_type: 'OUTGOING',
        call_recording_id: 'recording-1',
      }),
      call(third, agent, { call_id: 'call-2', log_type: 'MISSED' }),
      call(fourth, agent, {
        call_id: 'call-3',
        call_duration: 11,
        voice_mail_id: 'voicemail-1',
        log_type: 'INCOMING',
      }),
      { author: admin, body: 'Heard your message. Two more people for the chat, agreed!', at: fifth },
    ],
    () => {
      const sounds = {
        'recording-1': [262, 330, 392, 523, 392, 330, 262],
        'voicemail-1': [440, 494, 523, 587],
      };
      // The keys are the ids that the call lines above carry as `call_recording_id` and
      // `voice_mail_id`, so a renamed one has to change in both places.
      for (const [id, notes] of Object.entries(sounds)) {
        keepFile(
          site,
          admin,
          'admin-agent',
          { name: `${id}.wav`, mediaType: 'audio/wav', content: wavOf(tune(notes)) },
          id,
        );
      }
    },
  );
}

/** What the agent and the owner of a number have written each other; `lines` as in chats.ts. */
function seedTextMessages(
  site: Site,
  story: Story,
  id: string,
  number: string,
  lines: string[],
  hoursAgo: number,
): void {
  const agent = userAddress('agent');
  const phone = numberAddress(number);
  // Equal to the `sms_number` that `seedTeam` gives the main account; the two are written out
  // separately and have to change together.
  const company = '+46846500400';
  const texts = dialogue(site, lines, [phone, agent], hoursAgo).map(
    (line): StoryLine => ({
      ...line,
      channel: 'sms',
      data:
        line.author === agent
          ? { from_number: company, to_number: number }
          : { from_number: number, to_number: company },
    }),
  );
  beginChat(site, story, id, [phone, agent], texts);
}
