/*
 * Turns the scripted customer cases into conversations, each with a row of its own in
 * `csg_conversations`. A case is begun and told first, then its start and, if it is closed, its
 * end are recorded as events of the customer. Internal notes and proposed answers come last, as
 * separate conversations that hang on the case's first message. Their times are counted from the
 * end of the case.
 */
import type { Action, Addr } from 'core-client';
import { answerFinder, customerAddress, userAddress } from '../messaging/addresses.ts';
import { recordChatEnd, recordChatStart } from '../people/customerEvents.ts';
import type { Site } from '../site.ts';
import { type InboxConversation, type InboxLine, inbox } from './inbox.ts';
import { accountId } from './seedPeople.ts';
import { type Story, type StoryLine, timesBefore } from './story.ts';

function personNamed(name: string, customer: string): Addr {
  return name === 'customer' ? customerAddress(customer) : userAddress(name);
}

/**
 * Scripts name people by their short ids; the two actions that point to a person get the address
 * instead, and others pass unchanged.
 */
function withAddresses(action: Action): Action {
  if (action.name === 'assign') {
    return { ...action, assigned: userAddress(action.assigned) };
  }
  if (action.name === 'resuggest') {
    return { ...action, suggested: userAddress(action.suggested) };
  }
  return action;
}

function storyLine(line: InboxLine, { customer, channel }: InboxConversation, at: number): StoryLine {
  // A pair is a message of the form name and text, anything else an action, which has an empty
  // body and no channel.
  if (!Array.isArray(line)) {
    return { author: personNamed(line.by, customer), body: '', action: withAddresses(line.action), at };
  }
  const [name, body] = line;
  return { author: personNamed(name, customer), body, channel, at };
}

function seedConversation(site: Site, story: Story, conversation: InboxConversation, id: string): void {
  const { customer, csg, type, channel, assigned, suggested, isClosed, hoursAgo, note, answers } =
    conversation;
  const times = timesBefore(
    site.now(),
    hoursAgo,
    conversation.lines.map((_, index) => 1 + (index % 4)),
  );
  const lines = conversation.lines.map((line, index) => storyLine(line, conversation, times[index]!));
  const begun = lines[0]!.at - 1000;
  const ended = lines.at(-1)!.at;
  story.begin(
    begun,
    { id, account_id: accountId, kind: 'csg', creator: customerAddress(customer) },
    [],
    () => {
      site.db.insert('csg_conversations', {
        id,
        csg_id: csg,
        customer: customerAddress(customer),
        type,
        channel,
        assigned: assigned ? userAddress(assigned) : '',
        suggested: suggested ? userAddress(suggested) : '',
        // Without a timeout, so that the suggestion is always there.
        suggested_until: null,
        closed_at: isClosed ? ended : null,
      });
    },
  );
  story.tell(id, lines);
  // The first line's text goes into the event, so a script should open with a message: an action
  // there would leave the text empty.
  recordChatStart(site, customerAddress(customer), lines[0]!.body, begun);
  if (isClosed) {
    recordChatEnd(site, customerAddress(customer), id, ended);
  }
  // Shared by both kinds of note, which begin half a second after the last line of the case.
  const begin = (noteId: string, creator: Addr, then?: () => void) =>
    story.begin(
      ended + 500,
      {
        id: noteId,
        account_id: accountId,
        kind: 'note',
        creator,
        parent_id: id,
        parent_message_id: `${id}-1`,
      },
      [],
      then,
    );
  if (note) {
    // Twenty seconds apart and counted from 1, so the first line falls after the beginning of the
    // note.
    const noteTimes = note.map((_, index) => ended + (index + 1) * 20_000);
    begin(`${id}-note`, userAddress(note[0]![0]));
    story.tell(
      `${id}-note`,
      note.map(([author, body], index) => ({ author: userAddress(author), body, at: noteTimes[index]! })),
    );
  }
  if (answers) {
    // This note gets no lines of its own. Its answers refer to the last message of the case, whose
    // id ends in the number of lines.
    begin(`${id}-answers`, answerFinder, () => {
      for (const body of answers) {
        site.db.insert('proposed_answers', {
          note_id: `${id}-answers`,
          question_id: `${id}-question`,
          message_id: `${id}-${lines.length}`,
          body,
          source: 'handbook',
        });
      }
    });
  }
}

export function seedInbox(site: Site, story: Story): void {
  // Ids follow the position, and `seedLabels` refers to them, so a case inserted in the middle
  // moves labels to other conversations.
  inbox.forEach((conversation, index) => {
    seedConversation(site, story, conversation, `case-${index + 1}`);
  });
}
