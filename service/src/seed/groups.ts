/**
 * Describes the team's internal group conversations as data, with times relative to the present
 * instead of fixed dates. A group holds its members and its lines, and may hang replies on single
 * lines as subtopics. The helpers `say` and `show` build the lines of text and the lines with a
 * file, and the longer groups are written out with them. A list of short tuples at the end is
 * turned into further small groups when the module loads. People appear by id throughout, and
 * pictures by the names used as keys in drawings.ts.
 */
export interface Line {
  author: string;
  /** A first name after "@" becomes a mention. */
  body: string;
  /** Minutes since the line before; 3 when absent. */
  after?: number;
  /** Name of a file or picture from files.ts; the body is not shown then. */
  file?: string;
}

/**
 * Times are worked out backwards from `hoursAgo`, which dates the last line; each `after` then
 * gives the distance to the line before. In 'lunch' the last line is 3 hours old and the gaps are
 * 1, 1, 2, 3, 1 and 20 minutes, 28 in all, so the first line is 3 hours and 28 minutes old.
 * Changing one gap therefore moves the lines before it, not those after it. In the data below,
 * everyone who writes a line or a reply is also listed in `members`, which a new line should keep
 * to.
 */
export interface Group {
  /**
   * Has to be unique in the array. The groups made from tuples are numbered 'small-1', 'small-2'
   * and so on, so a group written by hand should not take an id of that form.
   */
  id: string;
  name: string;
  /** The first one is the owner. */
  members: string[];
  /** Hours since its last line. */
  hoursAgo: number;
  /**
   * Oldest first. The order carries meaning beyond the times, because `on` in a topic is a
   * position in this array, counted from 0 and including lines with files: in 'launch', `on: 2` is
   * the picture of the label and `on: 4` the message about the recipe. Inserting or removing a
   * line above such a position hangs the replies on a different line unless `on` is adjusted too.
   */
  lines: Line[];
  /** Subtopics: place of the line they hang on, and their replies. */
  topics?: { on: number; replies: Line[] }[];
}

/**
 * Without a third argument `after` stays undefined, which stands for the usual 3 minutes. Longer
 * gaps are given in minutes as well: `380 * 24 * 60` in 'drivers' is 547,200 minutes, or 380 days,
 * which puts the price list more than a year before the tours. The opening line of a group has no
 * line before it and is written without a gap.
 */
const say = (author: string, body: string, after?: number): Line => ({ author, body, after });
/**
 * `body` is required by `Line`, so it gets a fixed text that is not displayed when `file` is set.
 * There is no parameter for the gap, so a file comes 3 minutes after the line before it; a longer
 * pause has to go on a neighbouring line made with `say`, like the 60 minutes ahead of the label
 * draft.
 */
const show = (author: string, file: string): Line => ({ author, body: 'FILE', file });

/**
 * Ordered from the most recently active group to the quietest. The tuples at the end continue this
 * by index: the first becomes 'small-1' at 160 hours, the eleventh 'small-11' at 160 + 10 * 75 =
 * 910 hours. A tuple added in the middle shifts the ids and ages of those behind it, one at the
 * end does not. `as const` keeps each entry a tuple, which the destructuring in `map` needs to get
 * strings. The owner and the other person must not be 'admin' or 'agent', who are added to each
 * small group and would be listed twice.
 */
export const groups: Group[] = [
  {
    id: 'launch',
    name: 'Cold brew launch',
    members: ['admin', 'agent', 'elif', 'dagny', 'lucia', 'tuva', 'maja', 'amara'],
    hoursAgo: 0.4,
    lines: [
      say('admin', 'Six weeks to go! Let’s keep everything about the launch in here.'),
      say('dagny', 'Here is the third draft of the label.', 60),
      show('dagny', 'label-draft-3.png'),
      say('lucia', 'I love the wave 🌊', 4),
      say(
        'amara',
        'The recipe is final: 80 g per litre, 18 hours at 4 °C, then through paper. It stays fresh for six weeks when the bottle is closed, and for five days once it is open. Please don’t promise more than that anywhere, however nice “months” may sound on a poster.',
        30,
      ),
      say('elif', 'Understood. Text for the shop: “Slow, cold and clear.”', 12),
      say('maja', 'The product page is up, but hidden: https://brightwater.example/cold-brew', 200),
      say('admin', '@Mateo can the care team have the questions and answers before it goes live?', 15),
      say('agent', 'Yes. I’ll collect the ones we expect and post them here tomorrow.', 3),
      show('tuva', 'cold-brew-bottle.png'),
      say('admin', 'WOW. That’s the one for the front page.', 2),
    ],
    topics: [
      {
        on: 2,
        replies: [
          say('elif', 'Could the logo be a little larger?', 20),
          say('dagny', 'By 10 %, then it collides with the recycling mark.', 9),
          say('elif', '10 % is plenty.', 2),
        ],
      },
      {
        on: 4,
        replies: [
          say('maja', 'Does it need to be sent cooled?', 11),
          say('amara', 'No, only stored cooled after opening.', 25),
          say('agent', 'That will be question number one 😄', 2),
        ],
      },
    ],
  },
  {
    id: 'care-team',
    name: 'Customer care',
    members: ['agent', 'admin', 'anna-berg', 'hanna', 'jasmin', 'noam', 'nora', 'tariq', 'zoe'],
    hoursAgo: 1.2,
    lines: [
      say('agent', 'Good morning everyone! 14 open conversations, the oldest from last night.'),
      say('nora', 'I take the e-mails.', 2),
      say('tariq', 'Chat for me until lunch 💬', 1),
      say('hanna', 'Heads-up: the carrier’s tracking page is down, so expect “where is my parcel”.', 18),
      say(
        'jasmin',
        'A ready answer: “Your parcel is on its way, only the tracking page is resting. It will arrive on the day we told you.”',
        6,
      ),
      say('agent', 'Stealing that, @Jasmin. Thank you!', 2),
      say('noam', 'תודה, מצוין!', 1),
      say('anna-berg', 'Tracking is back.', 95),
    ],
    topics: [
      {
        on: 3,
        replies: [say('zoe', 'Is it the same for Belgium?', 14), say('hanna', 'Yes, all of Europe.', 3)],
      },
    ],
  },
  {
    id: 'lunch',
    name: 'Friday lunch 🍜',
    members: ['greta', 'admin', 'agent', 'emil', 'priya', 'henrik', 'chen', 'yusuf', 'camille'],
    hoursAgo: 3,
    lines: [
      say('greta', 'Where to this week? Ramen 🍜, tacos 🌮 or the pier 🐟?'),
      say('emil', '🍜', 1),
      say('chen', '🍜🍜', 1),
      say('priya', '🌮', 2),
      say('yusuf', 'I’m in for anything without a queue.', 3),
      say('camille', '🐟', 1),
      say('greta', 'Ramen it is. Table for nine at 12:15!', 20),
    ],
  },
  {
    id: 'roastery',
    name: 'Roastery',
    members: ['amara', 'admin', 'oskar', 'yusuf', 'emil', 'chen', 'leon', 'hiroshi'],
    hoursAgo: 5,
    lines: [
      say('oskar', 'Roaster 2 is down until the new probe is in.'),
      say('leon', 'It comes tomorrow with the first delivery.', 14),
      say('amara', 'Then we do the house blend on roaster 1 tonight. @Yusuf can you stay until eight?', 5),
      say('yusuf', 'Sure.', 2),
      show('oskar', 'roast-curve.png'),
      say('chen', 'The end is a bit flat, isn’t it?', 6),
      say('amara', 'Yes, more air from minute eight.', 3),
    ],
  },
  {
    id: 'harbour-street',
    name: 'New shop Harbour Street',
    members: ['admin', 'klara', 'saga', 'viktor', 'johanna'],
    hoursAgo: 9,
    lines: [
      say('saga', 'The plan with the longer counter, as we discussed.'),
      show('saga', 'floor-plan.png'),
      say('klara', 'Where does the dishwasher go now?', 30),
      say('saga', 'Behind the wall, with its own door. You’ll hardly hear it.', 12),
      say('johanna', 'Does that change the quote?', 8),
      say('saga', 'By about 14,000 kr. I’ll send a new one.', 20),
      show('saga', 'quote.pdf'),
    ],
  },
  {
    id: 'unnamed',
    name: '',
    members: ['agent', 'admin', 'anna-berg', 'anna-lind'],
    hoursAgo: 22,
    lines: [
      say('anna-lind', 'Which Anna has the key to the archive?'),
      say('anna-berg', 'The other one 😇', 2),
      say('agent', 'It’s in my drawer. Sorry!', 9),
    ],
  },
  {
    id: 'export',
    name: 'Export',
    members: ['aya', 'admin', 'karim', 'fatima', 'hiroshi', 'anna-lind'],
    hoursAgo: 27,
    lines: [
      say('aya', 'الشحنة جاهزة للتصدير يوم الخميس.'),
      say('karim', 'For everybody: the shipment is ready for export on Thursday.', 2),
      say('fatima', 'La facture est partie ce matin.', 40),
      say('anna-lind', 'Please remember the number of the customs declaration on it.', 15),
    ],
  },
  {
    id: 'drivers',
    name: 'Deliveries',
    members: ['anders', 'agent', 'daniel', 'magnus', 'isak', 'klara', 'rasmus'],
    hoursAgo: 30,
    lines: [
      say('anders', 'What delivery costs, for everybody who is asked:'),
      show('anders', 'delivery-prices.pdf'),
      say('magnus', 'North tour done, 17 stops.', 380 * 24 * 60),
      say('daniel', 'South: 2 left, traffic at the bridge.', 4),
      show('daniel', 'bridge.png'),
      say('anders', 'Take the ferry, it’s quicker today.', 3),
    ],
  },
  {
    id: 'it-help',
    name: 'IT help',
    members: ['henrik', 'admin', 'agent', 'greta', 'maja', 'priya', 'petra', 'johanna'],
    hoursAgo: 47,
    lines: [
      say('johanna', 'The printer on the second floor prints everything twice.'),
      say('henrik', 'Everything twice?', 5),
      say('johanna', 'Everything twice?', 1),
      say('henrik', '😂 I’m on my way.', 1),
    ],
  },
  {
    id: 'festival',
    name: 'Coffee festival',
    members: ['sofia', 'admin', 'camille', 'elif', 'oskar', 'tuva', 'lucia'],
    hoursAgo: 70,
    lines: [
      say('sofia', 'Programme and times: https://festival.example/programme'),
      say('camille', 'Je prends l’atelier de samedi !', 25),
      say('oskar', 'I’ll bring the small roaster. Somebody has to bring muscles.', 13),
      show('sofia', 'packing-list.txt'),
    ],
  },
  {
    id: 'farm-visits',
    name: 'Farm visits',
    members: ['joao', 'admin', 'hiroshi', 'amara', 'tuva'],
    hoursAgo: 98,
    lines: [
      show('joao', 'plantation.png'),
      say('joao', '1,850 metres up, and the road ended at 1,600.'),
      say('hiroshi', 'Did you walk the rest?', 50),
      say('joao', 'A mule did. I held on.', 6),
    ],
  },
  {
    id: 'books',
    name: 'Book club',
    members: ['petra', 'agent', 'nora', 'dagny', 'priya', 'viktor'],
    hoursAgo: 140,
    lines: [
      say('petra', 'Next one: “The Left Hand of Darkness”. Who has read it already?'),
      say('viktor', 'Twice!', 30),
      say('dagny', 'No spoilers, @Viktor!', 2),
    ],
  },

  ...(
    [
      [
        'Night market',
        'sofia',
        ['Stand 14, between the dumplings and the honey.', 'We’ll smell heavenly either way.'],
        'klara',
      ],
      ['Plants 🪴', 'greta', ['Who watered the cactus? It’s swimming.', 'I only wanted to help 🙈'], 'emil'],
      ['Running club', 'henrik', ['Tuesday 17:30, easy 6 km around the harbour.', 'Easy for whom?'], 'priya'],
      [
        'Parking',
        'anders',
        ['Please leave the two places by the ramp free, the lorry comes at 7.', 'Will do.'],
        'daniel',
      ],
      [
        'Lost and found',
        'greta',
        ['One glove, left, red. By the coffee machine.', 'Mine! I’ve been one-handed since Monday.'],
        'nora',
      ],
      [
        'First aid',
        'petra',
        [
          'The new defibrillator hangs by the entrance. Short introduction on Thursday at 10.',
          'I’ll be there.',
        ],
        'leon',
      ],
      ['Cup redesign', 'dagny', ['Two versions: with and without the wave.', 'With. Always with.'], 'elif'],
      [
        'Interviews barista',
        'klara',
        ['Three candidates tomorrow, from 9.', 'I’ll do the tasting with them.'],
        'camille',
      ],
      ['Summer party ☀️', 'sofia', ['Boat or beach?', 'Beach, boats don’t like me.'], 'viktor'],
      [
        'Recipes',
        'lucia',
        [
          'Tiramisú con nuestro espresso: 6 huevos, 500 g de mascarpone, 300 ml de café…',
          'Tested. Approved. Gone.',
        ],
        'yusuf',
      ],
      [
        'Payroll questions',
        'petra',
        ['Payday is the 23rd this month because of the holiday.', 'Thanks for the early notice!'],
        'johanna',
      ],
    ] as const
  ).map(
    ([name, owner, [first, second], other], index): Group => ({
      id: `small-${index + 1}`,
      name,
      members: [owner, other, 'admin', 'agent'],
      hoursAgo: 160 + index * 75,
      lines: [say(owner, first), say(other, second, 7)],
    }),
  ),
];
