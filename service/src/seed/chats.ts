/**
 * One-to-one conversations. The lines alternate, beginning with the colleague's. A line that begins with "+" is by the
 * same person as the one before it.
 */
export const chats: string[][] = [
  [
    'Morning! Do you have five minutes before the tasting?',
    'Sure, come by at 9:45.',
    'Perfect, I’ll bring the new Sidamo ☕️',
  ],
  [
    'The pallet from Gothenburg is here, but two sacks are wet.',
    'How wet? Surface only?',
    'All the way through, I’m afraid.',
    '+Photos are on their way.',
    'Thanks. Please put them aside, I’ll call the carrier.',
  ],
  [
    'A customer asks whether our decaf is processed with water.',
    'Yes, Swiss Water for both origins.',
    'Great, thank you! 🙏',
  ],
  [
    'I’ve closed October. We’re 3.2 % above plan.',
    'That is lovely to hear. What carried it?',
    'Mostly the office subscriptions.',
  ],
  [
    'The samples for Dubai cleared customs this morning.',
    'Wonderful! When do they arrive?',
    'Thursday, insha’Allah. The buyer wants a call on Friday at 14:00.',
    'I’ll keep the afternoon free.',
  ],
  [
    'The grinder at Harbour Street needs new burrs.',
    'Do we have a set in stock?',
    'One. I would order three more.',
    'Please do.',
  ],
  [
    'Bonjour ! Est-ce que la salle de formation est libre mardi ?',
    'Yes, all day. How many people?',
    'Eight, plus me.',
  ],
  [
    'Cupping scores for lot 118: 86.5, 87, 86.25.',
    'Better than the sample we bought it on!',
    'Yes. A touch of jasmine when it cools.',
  ],
  [
    'The new bags are back from the printer. The blue is a shade too dark.',
    'Can we live with it?',
    'For this batch yes. I’ve told them to correct the next one.',
  ],
  [
    'Road 222 is closed, I’ll be about 40 minutes late for the cafés.',
    'Thanks for telling me. I’ll let Klara know.',
  ],
  [
    'Newsletter draft is ready: https://brightwater.example/news/autumn',
    'Read it. The part about the farmers is beautiful.',
    'Thank you!! Sending it out at 10 then 🚀',
  ],
  [
    'I roasted my first full batch on my own today!',
    'I heard! Amara said it was spot on 👏',
    'I was so nervous I forgot to eat lunch 😅',
  ],
  [
    'Hotel Måsen wants to move to weekly deliveries.',
    'Same volume?',
    'A little more: 28 kg a week instead of 100 a month.',
    'Good. Please confirm it in writing with the new price list.',
  ],
  ['The fire drill is tomorrow at 11. Please don’t warn anybody 😉', 'My lips are sealed.'],
  [
    'I’m home with a sick child today, but online from 10.',
    'No worries. I’ve moved our call to tomorrow.',
    'Kiitos!',
  ],
  [
    'Your laptop is ready. New battery, and I cleaned the fan.',
    'It sounded like a helicopter 🚁 Thank you!',
    'There was half a biscuit in it.',
  ],
  [
    'Greetings from Huila. The harvest is two weeks late because of the rain.',
    'Does that put the December container at risk?',
    'Not yet. I’ll know more after the weekend.',
    '+Don Álvaro sends his regards, by the way.',
    'Please give him mine!',
  ],
  ['Where do the returned cups go?', 'Shelf B4, next to the filters.'],
  [
    'Mrs Sandell called again about her subscription.',
    'Is it the address change?',
    'Yes. It’s done now and she got a free bag for the trouble.',
  ],
  [
    'The Fazenda sent the contract. 240 bags at the price we said.',
    'Then let’s sign. Is the delivery clause in?',
    'Clause 7, exactly as you wanted it.',
  ],
  ['Could you approve the invoice from the printer?', 'Done.', 'That was fast 😄'],
  [
    'Kaffehuset Norr asks for 60 days instead of 30.',
    'They were late twice this year. I’d say 45 with a direct debit.',
    'I’ll offer that.',
  ],
  [
    'We’re out of oat milk and it’s only Wednesday!',
    'Magnus has two boxes in the van, he can be there at 13.',
    'You’re saving lives.',
  ],
  [
    'Machine at Rådhuset is running again. It was the pressure switch.',
    'Great. Any cost for the customer?',
    'No, still under warranty.',
  ],
  ['¡La foto del nuevo espresso ya tiene 4.000 me gusta!', 'Fantastic! Tell Tuva, it is her picture.'],
  ['Tyres changed on both vans.', 'Thanks! Winter can come ❄️'],
  [
    'The web shop was slow this morning between 8 and 9.',
    'Do we know why?',
    'The newsletter. 1,900 people clicked within ten minutes.',
    'What a nice problem to have.',
  ],
  [
    'שלום! הלקוח מתל אביב ביקש הצעת מחיר ל־50 ק״ג.',
    'Thanks! Can you send him the export price list?',
    'כבר נשלח 👍',
  ],
  ['Shall I take the late shift on Friday?', 'That would help a lot.', 'Consider it done.'],
  [
    'Drum temperature on roaster 2 drifts by four degrees.',
    'Since when?',
    'Since the cleaning on Monday. I think the probe sits loose.',
    'Please stop it until Leon has looked.',
  ],
  ['Reminder: the salary talks begin next week. Yours is on Tuesday at 15.', 'Noted, thank you.'],
  [
    'I built a small dashboard of how long customers wait for an answer.',
    'Ooh. And?',
    'Median 3 minutes by chat, 2 hours by e-mail.',
    '+Mondays are the worst.',
    'Can you show it on Monday, then? 😄',
  ],
  ['We had 412 guests yesterday. New record for the station!', 'Incredible! Buy the team a cake, on me.'],
  ['The coffee festival confirmed our stand: 4 × 3 m, by the entrance.', 'Best spot in the hall. Well done!'],
  [
    'Is there a template for refund letters?',
    'Yes, in the shared folder under “Letters”.',
    'Found it, thanks!',
  ],
  [
    'Light is perfect today, may I borrow the roastery for an hour?',
    'If you don’t mind the noise.',
    'I only need the steam 📸',
  ],
  [
    'Jute sacks are 12 % up from January. Shall I buy for the whole year now?',
    'How much room do we have?',
    'Enough for eight months.',
    'Then buy for eight months.',
  ],
  [
    'Test roast of the Christmas blend is in your pigeonhole.',
    'Smells like cardamom?',
    'That’s only Greta’s bun next to it.',
  ],
  ['Une cliente demande si nous livrons en Belgique.', 'Yes, three to five days.', 'Merci !'],
];
