/*
 * Times finding people by chat address among 5,000 against among 50; a search whose time grows
 * with the number of people would miss the goal of 1.2. Half of them are team members and half
 * customers, and both sizes look up 50 addresses 200 times, so only the number of people differs.
 */
import { StoreAwareModel } from '../src/app/stores/StoreAwareModel';
import { ConversationPeopleStore } from '../src/people/ConversationPeopleStore';
import { Participant } from '../src/people/customers/Participant';
import { ParticipantsStore } from '../src/people/customers/ParticipantsStore';
import { PeopleStore } from '../src/people/team/PeopleStore';
import { Person } from '../src/people/team/Person';
import { measure, report } from './report';

const KNOWN = 50;
const ROUNDS = 200;

function resolveAmong(size: number): number {
  const peopleStore = new PeopleStore();
  const participantsStore = new ParticipantsStore();
  const conversationPeopleStore = new ConversationPeopleStore();
  StoreAwareModel.stores = { peopleStore, participantsStore, conversationPeopleStore } as never;
  // Each place stands for one team member and one customer: 5,000 people make 2,500 places, and
  // the last 25 of them yield the 50 addresses looked up.
  const places = Array.from({ length: size / 2 }, (_, place) => place);
  peopleStore.people = places.map((place) => Object.assign(new Person(), { jid: `${place}@chat.example` }));
  for (const place of places) {
    participantsStore.participants.set(
      `${place}`,
      Object.assign(new Participant(), { jid: `${place}@customers.example` }),
    );
  }
  // The last ones that a search through the lists would find.
  const jids = places
    .slice(-KNOWN / 2)
    .flatMap((place) => [`${place}@chat.example`, `${place}@customers.example`]);
  const time = measure(() => {
    for (let round = 0; round < ROUNDS; round++) {
      for (const jid of jids) {
        conversationPeopleStore.getConversationPersonByJid(jid);
      }
    }
  });
  // Runs outside the clock and makes sure that each address led to its own person, so a quick
  // wrong answer can't pass.
  expect(jids.map((jid) => conversationPeopleStore.getConversationPersonByJid(jid).jid)).toEqual(jids);
  return time;
}

test('people', () => {
  const [few, many] = [resolveAmong(KNOWN), resolveAmong(5000)];
  report('Resolving a chat address among 5,000 people, to among 50', many, few, 1.2);
});
