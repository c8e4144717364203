/*
 * Lays out the conversations with customers as data: who wrote, through which channel, who looks
 * after it and what was said. Each entry points to a customer and a csg in customers.ts by id, and
 * to members of the team by theirs. Its lines mix messages, written as pairs of author and body,
 * with actions such as assigning or closing, in the order in which they happened. The fields
 * beside the lines repeat the state that those actions lead to, so both have to be edited
 * together. The import is of a type only and leaves nothing behind at run time.
 */
import type { Action } from 'core-client';

/** "customer", a member's id, or an action. */
export type InboxLine = [author: string, body: string] | { by: string; action: Action };

/**
 * In the entries below, 'one-to-many' goes with conversations that have neither `assigned` nor
 * `suggested`, and 'one-to-one' with those that have one of the two. The type itself does not
 * enforce this, so a new entry has to keep to it by hand.
 */
export interface InboxConversation {
  /**
   * Not unique: 'c-sandell' has four conversations, one open and three closed, which gives her a
   * history. An entry can therefore not be looked up by its customer alone.
   */
  customer: string;
  /**
   * One of the ids in `csgs`: 'team', 'orders' or 'machines'. A mistyped one still compiles.
   */
  csg: string;
  /**
   * Each of the six values occurs at least once in the data. For 'voice' the lines are summaries
   * of a call in the third person, not words that were typed.
   */
  channel: 'chat' | 'sms' | 'fb' | 'twitter' | 'email' | 'voice';
  type: 'one-to-one' | 'one-to-many';
  /**
   * Fractions give minutes: 0.05 is 3 minutes, 0.2 is 12. At the other end, 3100 hours is about
   * 129 days. Entries are not sorted by this value.
   */
  hoursAgo: number;
  /**
   * The same member as in the 'assign' action among the lines; if only one of them is changed, the
   * history and the state disagree.
   */
  assigned?: string;
  /**
   * Set for a conversation that is offered to a member but not yet assigned. 'c-norr' has it,
   * matched by a 'resuggest' action with the same id.
   */
  suggested?: string;
  /**
   * Goes with a 'close' action as the last line. Absent means open.
   */
  isClosed?: boolean;
  /**
   * Each conversation starts with a message from the customer, and where a member replies, the
   * 'assign' action comes before the first reply. A reader can tell the two kinds of line apart
   * with `Array.isArray`, since messages are tuples and actions are objects. The word 'customer'
   * serves as author and as `by`, and refers to the entry's own `customer`.
   */
  lines: InboxLine[];
  /** An internal note of the agents, each line by a member. */
  note?: [author: string, body: string][];
  /** Proposals for the customer's last message. */
  answers?: string[];
}

/**
 * 'c-okonkwo' shows most of the parts at once: a message, the assignment to 'agent', four more
 * messages, an internal note by two members and one proposed answer. Proposals are given only
 * where the customer wrote last, because they reply to that message; adding a reply by a member
 * below it would leave them without a purpose. The request for an e-mail address in the entry of
 * 'c-visitor' fits the seed, which holds none for that customer.
 */
export const inbox: InboxConversation[] = [
  {
    customer: 'c-sandell',
    csg: 'orders',
    channel: 'chat',
    type: 'one-to-many',
    hoursAgo: 0.2,
    lines: [['customer', 'Hello! I moved last week. How do I change the address of my subscription?']],
    answers: [
      'You can change it under My pages → Subscription → Address.',
      'I’ll gladly do it for you. What is the new address?',
    ],
  },
  {
    customer: 'c-wei',
    csg: 'machines',
    channel: 'chat',
    type: 'one-to-many',
    hoursAgo: 0.5,
    lines: [
      ['customer', 'My grinder makes a strange noise since yesterday'],
      ['customer', 'Like a small stone?'],
    ],
    answers: ['It may really be a small stone. Please unplug the grinder and empty the hopper first.'],
  },
  {
    customer: 'c-lumiere',
    csg: 'orders',
    channel: 'email',
    type: 'one-to-many',
    hoursAgo: 1.5,
    lines: [
      [
        'customer',
        'Bonjour,\n\nnous aimerions passer de 12 à 18 kg par semaine à partir du mois prochain. Est-ce possible au même tarif ?\n\nBien à vous,\nÉlodie Dubois',
      ],
    ],
  },
  {
    customer: 'c-okonkwo',
    csg: 'orders',
    channel: 'chat',
    type: 'one-to-one',
    hoursAgo: 0.1,
    assigned: 'agent',
    lines: [
      ['customer', 'Hi, today’s delivery is one box short.'],
      { by: 'agent', action: { name: 'assign', assigned: 'agent' } },
      ['agent', 'I’m sorry about that, Chidi! Which one is missing?'],
      ['customer', 'The decaf, 6 kg.'],
      ['agent', 'Found it, it stayed behind in our van. Magnus can be with you at 14:30. Does that work?'],
      ['customer', 'Perfect, thank you for being so quick!'],
    ],
    note: [
      ['agent', 'Who loaded the south tour? The decaf of Hotel Måsen stayed in the van.'],
      ['anna-berg', 'That was me. I’ll add the boxes to the list from now on.'],
    ],
    answers: ['You’re welcome! Is there anything else I can do?'],
  },
  {
    customer: 'c-ahmed',
    csg: 'orders',
    channel: 'sms',
    type: 'one-to-one',
    hoursAgo: 2,
    assigned: 'agent',
    lines: [
      ['customer', 'Is the shop at the station open on Sunday?'],
      { by: 'agent', action: { name: 'assign', assigned: 'agent' } },
      ['agent', 'Yes, from 9 to 17. Welcome!'],
      ['customer', 'Thanks :)'],
    ],
  },
  {
    customer: 'c-norr',
    csg: 'machines',
    channel: 'chat',
    type: 'one-to-one',
    hoursAgo: 0.05,
    suggested: 'agent',
    lines: [
      ['customer', 'Our espresso machine shows “E14”. We open in 40 minutes!'],
      { by: 'customer', action: { name: 'resuggest', suggested: 'agent' } },
    ],
  },
  {
    customer: 'c-jensen',
    csg: 'machines',
    channel: 'email',
    type: 'one-to-one',
    hoursAgo: 5,
    assigned: 'tariq',
    lines: [
      ['customer', 'Hej, we need a date for the yearly service of six machines.'],
      { by: 'tariq', action: { name: 'assign', assigned: 'tariq' } },
      ['tariq', 'Hej Mikkel! Would the 14th suit you, from 8 to 12?'],
    ],
  },
  {
    customer: 'c-noor',
    csg: 'orders',
    channel: 'chat',
    type: 'one-to-one',
    hoursAgo: 8,
    assigned: 'noam',
    lines: [
      ['customer', 'مرحبا، متى تصل العينات؟'],
      { by: 'noam', action: { name: 'assign', assigned: 'noam' } },
      ['noam', 'Hello Layla! The samples will be with you on Thursday.'],
    ],
  },
  {
    customer: 'c-sandell',
    csg: 'orders',
    channel: 'chat',
    type: 'one-to-one',
    hoursAgo: 700,
    assigned: 'agent',
    isClosed: true,
    lines: [
      ['customer', 'Can I skip one delivery while I’m on holiday?'],
      { by: 'agent', action: { name: 'assign', assigned: 'agent' } },
      ['agent', 'Of course. Which week?'],
      ['customer', 'Week 29'],
      ['agent', 'Done. Have a lovely holiday! ☀️'],
      { by: 'agent', action: { name: 'close' } },
    ],
  },
  {
    customer: 'c-sandell',
    csg: 'orders',
    channel: 'email',
    type: 'one-to-one',
    hoursAgo: 1900,
    assigned: 'hanna',
    isClosed: true,
    lines: [
      ['customer', 'The bag of the Guatemala was open when it arrived.'],
      { by: 'hanna', action: { name: 'assign', assigned: 'hanna' } },
      ['hanna', 'Oh no! A new one is on its way, with a little something extra.'],
      { by: 'hanna', action: { name: 'close' } },
    ],
  },
  {
    customer: 'c-sandell',
    csg: 'orders',
    channel: 'voice',
    type: 'one-to-one',
    hoursAgo: 3100,
    assigned: 'nora',
    isClosed: true,
    lines: [
      ['customer', 'Asked by phone about gift cards.'],
      { by: 'nora', action: { name: 'assign', assigned: 'nora' } },
      ['nora', 'Sent her the link to the gift cards.'],
      { by: 'nora', action: { name: 'close' } },
    ],
  },
  {
    customer: 'c-visitor',
    csg: 'team',
    channel: 'chat',
    type: 'one-to-many',
    hoursAgo: 0.8,
    lines: [
      ['customer', 'do you deliver to iceland?'],
      { by: 'customer', action: { name: 'enter-participant-info', info: { content: 'email' } } },
    ],
  },
  {
    customer: 'c-phone-only',
    csg: 'team',
    channel: 'sms',
    type: 'one-to-many',
    hoursAgo: 3,
    lines: [['customer', 'Hi, is the barista course on the 12th full?']],
  },
  {
    customer: 'c-mail-only',
    csg: 'team',
    channel: 'email',
    type: 'one-to-many',
    hoursAgo: 4,
    lines: [['customer', 'Which of your coffees has the least acidity? My stomach would like to know.']],
  },
  {
    customer: 'c-lead-lund',
    csg: 'team',
    channel: 'chat',
    type: 'one-to-many',
    hoursAgo: 6,
    lines: [['customer', 'Hej! Har ni öppet på röda dagar?']],
  },
  {
    customer: 'c-lead-france',
    csg: 'team',
    channel: 'chat',
    type: 'one-to-many',
    hoursAgo: 7,
    lines: [['customer', 'Bonjour, vendez-vous des moulins manuels ?']],
  },
  {
    customer: 'c-rossi',
    csg: 'orders',
    channel: 'fb',
    type: 'one-to-many',
    hoursAgo: 9,
    lines: [['customer', 'Ciao! I saw the cold brew picture 😍 when can we buy it??']],
  },
  {
    customer: 'c-novak',
    csg: 'orders',
    channel: 'twitter',
    type: 'one-to-many',
    hoursAgo: 11,
    lines: [['customer', '@brightwater the code FILTER10 does not work in the shop']],
  },
  {
    customer: 'c-hansson',
    csg: 'orders',
    channel: 'sms',
    type: 'one-to-one',
    hoursAgo: 26,
    assigned: 'agent',
    isClosed: true,
    lines: [
      ['customer', 'Parcel arrived, thanks!'],
      { by: 'agent', action: { name: 'assign', assigned: 'agent' } },
      ['agent', 'Enjoy your coffee, Gustav!'],
      { by: 'agent', action: { name: 'close' } },
    ],
  },
  {
    customer: 'c-miller',
    csg: 'machines',
    channel: 'email',
    type: 'one-to-one',
    hoursAgo: 50,
    assigned: 'jasmin',
    isClosed: true,
    lines: [
      ['customer', 'Does the manual exist in English?'],
      { by: 'jasmin', action: { name: 'assign', assigned: 'jasmin' } },
      ['jasmin', 'Yes, it’s attached. Have fun with the machine!'],
      { by: 'jasmin', action: { name: 'close' } },
    ],
  },
  {
    customer: 'c-berg',
    csg: 'orders',
    channel: 'chat',
    type: 'one-to-one',
    hoursAgo: 30,
    assigned: 'nora',
    lines: [
      ['customer', 'Hei! Kan vi få fakturaen på nytt?'],
      { by: 'nora', action: { name: 'assign', assigned: 'nora' } },
      ['nora', 'Selvfølgelig, den kommer om et øyeblikk.'],
    ],
  },
];
