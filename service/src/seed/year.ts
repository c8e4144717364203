/** The digit at the beginning of a line stands for its author; the first one is 0. */
type Dialogue = string[];

/** Dialogues for the whole year. */
const everyday: Dialogue[] = [
  [
    '0The {goods} delivery for {place} is {count} boxes short.',
    '1Did the driver sign for it?',
    '2Yes, and I have a photo of the pallet.',
    '1Good. I’ll write to the supplier and ask for a credit note.',
  ],
  [
    '0Grinder {count} at {place} is too coarse again.',
    '3I can be there at {hour} with new burrs.',
    '0Perfect, we’ll manage with the other one until then.',
    '3Done. Please weigh the first ten shots tomorrow.',
  ],
  [
    '0Sales at {place}: {money} kr, {count} % above last week.',
    '1Great! What sold best?',
    '0The {goods}, by a long way.',
  ],
  [
    '2We’re out of {goods} at {place}.',
    '4I’ll bring two crates on my round, around {hour}.',
    '2You’re a hero, thank you 🙏',
  ],
  [
    '0A guest at {place} asked for the {goods} without sugar. Do we have anything?',
    '5Not yet, but we could try it with dates.',
    '1Let’s taste it on Thursday.',
  ],
  [
    '4Traffic at the bridge, the {goods} will be at {place} {count} minutes late.',
    '0No problem, the first guests are patient.',
    '4Unloaded at {hour}.',
  ],
  [
    '1Who can take the early shift at {place} tomorrow? {colleague} is ill.',
    '2I can, if somebody closes for me.',
    '5I’ll close.',
    '1Thank you both!',
  ],
  [
    '0The card terminal at {place} says “Error {count}”.',
    '1Switch it off, wait a minute, switch it on.',
    '0That helped. Magic.',
  ],
  [
    '5Tasting notes of the new {goods}: {taste}, and a long finish.',
    '0I only taste coffee 😅',
    '5That’s a start.',
  ],
  [
    '2Invoice {invoice} from the {goods} supplier is {money} kr, we had agreed on less.',
    '1Please don’t pay it before I’ve talked to them.',
    '1They’re sorry and send a new one.',
  ],
  [
    '0{guest} wants to book the back room at {place} for {count} people.',
    '1Is it free?',
    '0Yes, from {hour}. I’ve written it into the calendar.',
  ],
  [
    '3The dishwasher at {place} leaks. I’ve ordered a gasket, number {invoice}.',
    '0So that’s where the lake comes from.',
    '3It comes tomorrow. Until then a towel will do.',
  ],
  ['0Compliment of the day, from {guest}: “The best {goods} in town.”', '5That goes on the wall!'],
  [
    '4Van {count} needs new tyres before the inspection.',
    '1Please book it, and take the small van meanwhile.',
    '4Booked for {hour}.',
  ],
];

/** The topics of the months, January first: the subject, and what there is to do. */
const months: [subject: string, task: string][] = [
  ['stocktaking', 'count the cellar'],
  ['semla buns', 'order enough cardamom'],
  ['the terrace permit', 'send the drawing to the city'],
  ['the spring menu', 'print the new boards'],
  ['the cold brew tower', 'clean the taps twice a day'],
  ['midsummer', 'put the opening hours on the doors'],
  ['holiday cover', 'train the two students'],
  ['the barista course', 'prepare the training room'],
  ['the autumn menu', 'taste the pumpkin syrup'],
  ['the coffee festival', 'pack the small roaster'],
  ['the advent calendar', 'fill 24 little bags, four hundred times'],
  ['gift boxes', 'tie ribbons until our fingers hurt'],
];

/**
 * Used on days whose distance from today is a multiple of four. The subject and the task come from
 * the month in which the day falls, not from the current month.
 */
const ofTheMonth: Dialogue[] = [
  [
    '0How far are we with {subject}?',
    '1Half way. We still have to {task}.',
    '2I can help at {place} after {hour}.',
  ],
  ['1A reminder about {subject}: somebody has to {task}.', '5Already done yesterday.', '1You’re wonderful.'],
  ['0{guest} has asked about {subject} twice today.', '2Tell them it’s worth the wait 😄'],
];

/** Dialogues that happen once, by the number of days ago. */
export const events: Record<number, Dialogue> = {
  351: [
    '0Somebody has left a cello at table 4. A cello!',
    '2Does it want a coffee?',
    '0Its owner has just come running back. She played a piece for everybody.',
  ],
  263: [
    '1The mayor comes to Harbour Street on Friday, with a photographer.',
    '0Then I’ll hide the ladder.',
    '5And I’ll practise my swan in the milk foam 🦢',
  ],
  198: [
    '4A seagull has stolen a whole tray of cinnamon buns from the van.',
    '0All of them?',
    '4All but one. It looked at me while it ate.',
  ],
  124: [
    '2Power cut in the whole quarter. We brew by candlelight, with filters and a gas stove.',
    '1How do the guests like it?',
    '2They don’t want the lights back.',
  ],
};

/**
 * The keys are the placeholders that `filled` doesn't compute itself. A placeholder that is known
 * in neither place makes `pick` fail, so add the words here before using a new one in a dialogue.
 */
const words: Record<string, string[]> = {
  place: ['Harbour Street', 'the Station', 'the market hall', 'the roastery shop'],
  goods: ['oat milk', 'cinnamon buns', 'decaf', 'filter coffee', 'lemonade', 'almond cake', 'house blend'],
  guest: ['Mrs Sandell', 'the choir', 'a school class', 'Mr Okonkwo', 'the book club', 'the night nurses'],
  colleague: ['Emil', 'Yusuf', 'Sofia', 'Priya'],
  taste: ['plum and cocoa', 'orange peel', 'red apple and honey', 'walnut', 'jasmine'],
  hour: ['7:30', '9:15', '11:00', '13:45', '15:30', '17:00'],
};

/** Each value comes again only after all others. */
const inTurn = <Value>(values: readonly Value[], place: number): Value =>
  values[(5 * place) % values.length]!;

/** Pseudo-random, but the same with each start. */
function pick<Value>(values: readonly Value[], place: number): Value {
  // `Math.imul` may yield a negative number; the unsigned shift makes it positive, so that the
  // remainder is a valid index. For place 0 the shifted value is 10368889, which picks index 1 of
  // four values.
  return values[(Math.imul(place + 1, 2654435761) >>> 8) % values.length]!;
}

/**
 * All lines of a dialogue are filled with the same `place`, so a shop, an hour or a count stays
 * the same from the question to the answer. `text` must not be empty.
 */
function filled(text: string, place: number, month: number): string {
  const [subject, task] = months[month]!;
  // For place 10, the count is 12, the money '5,470' and the invoice 20010. The part after the
  // comma is at least 100, so it needs no padding with zeros.
  const numbers: Record<string, string> = {
    subject,
    task,
    count: String(2 + (place % 11)),
    money: `${4 + (place % 9)},${100 + ((place * 37) % 900)}`,
    invoice: String(20_000 + place),
  };
  // Computed values take precedence over the word lists.
  const line = text.replace(/\{(\w+)\}/g, (_, name: string) => numbers[name] ?? pick(words[name]!, place));
  // A placeholder may open the sentence: '{guest} wants' becomes 'The choir wants'.
  return line[0]!.toUpperCase() + line.slice(1);
}

interface YearLine {
  /** Index among the authors. */
  person: number;
  /**
   * The text without its author digit, and with the placeholders filled.
   */
  body: string;
  /** Milliseconds since 1970. */
  at: number;
}

const minute = 60_000;
const daysOfYear = 365;
/** The newest messages are older than this, so that other conversations are on top of the list. */
const silence = 24 * 60 * minute;

/**
 * `people` and `rhythm` must be at least 1, since both are used as divisors.
 */
export interface Talk {
  people: number;
  /** Working days between two dialogues. */
  rhythm: number;
  /**
   * By the number of days ago. Such a dialogue replaces the usual one of its day.
   */
  events?: Record<number, Dialogue>;
}

/** The messages of a few colleagues in the last year. */
export function yearOfTalk(now: number, { people, rhythm, events = {} }: Talk): YearLine[] {
  const today = new Date(now);
  const lines: YearLine[] = [];
  // From the oldest day to today, so the lines come out in the order of time; `seedRound` relies
  // on this when it takes the first line as the earliest.
  for (let ago = daysOfYear; ago >= 0; ago--) {
    // Eight in the morning, local time. A day of the month below 1 is carried back into earlier
    // months by `Date`.
    const day = new Date(today.getFullYear(), today.getMonth(), today.getDate() - ago, 8);
    // Sunday is 0 and Saturday is 6, and both leave no remainder.
    const isWeekend = day.getDay() % 6 === 0;
    const event = events[ago];
    // An event takes place even on a weekend or off the rhythm. The rhythm counts calendar days
    // back from today, and a dialogue that falls on a weekend is dropped, not moved.
    if (!event && (isWeekend || ago % rhythm)) {
      continue;
    }
    const place = ago * rhythm;
    // With rhythm 1 and 10 days ago, 5 * 11 % 14 is 13, the last everyday dialogue. The step of 5
    // reaches every dialogue only while the length of a list is no multiple of 5.
    const dialogue = event ?? inTurn(ago % 4 ? everyday : ofTheMonth, place + rhythm);
    dialogue.forEach((line, index) => {
      // The start moves a minute earlier each day, from 14:05 for 365 days ago to 8:01 for
      // yesterday, and the lines follow 7 minutes apart.
      const at = day.getTime() + ((ago % 400) + index * 7) * minute;
      // A smaller group shares the voices: with two people, the digit 5 becomes person 1.
      const person = Number(line[0]) % people;
      // Checked for each line, so the newest dialogue may break off: at 8:05, yesterday's line of
      // 8:01 is kept and that of 8:08 is not.
      if (at < now - silence) {
        lines.push({ person, body: filled(line.slice(1), place, day.getMonth()), at });
      }
    });
  }
  return lines;
}
