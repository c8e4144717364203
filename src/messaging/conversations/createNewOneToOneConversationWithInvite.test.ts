/*
 * Checks who gets an invitation before a chat opens, and whose address the chat is opened with.
 * Each case sets up stub stores through `setChats`, then passes a person to the function. The stub
 * that opens the chat returns the address it was given, so the expected `ANN` shows who would be
 * written to.
 */
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { ANN, setPeople } from '../../testing/people';
import { createNewOneToOneConversationWithInvite } from './createNewOneToOneConversationWithInvite';

const invited = jest.fn();
/**
 * It has no `jid`, so the address to open with comes from the person and not from the chat.
 */
const chat = { isNew: false };

interface Known {
  held?: object;
  atService?: object | Error;
  /** What the service says of a contact now. */
  found?: object;
}

/**
 * Must run before each call under test: it resets the shared mock, so that invitations counted in
 * one case don't add to the next.
 */
function setChats({ held, atService, found }: Known) {
  invited.mockReset();
  setPeople({
    conversationsStore: {
      getConversationByJid: () => held,
      downloadChatConversationByMemberJid: async () => {
        // An `Error` as the answer makes the download reject, which the code under test takes as
        // having found no chat: one invitation follows.
        if (atService instanceof Error) {
          throw atService;
        }
        return atService;
      },
      initOutgoingConversation: async ([{ jid }]: [{ jid: string }]) => jid,
    },
    contactsStore: { lookUpAgain: async (contact: object) => Object.assign(contact, found) },
    conversationPeopleStore: { getConversationPeopleDetailsByJid: async () => {} },
    inviteStore: { inviteToConversation: invited },
  });
}

const person = (type: string, more: object = {}) => ({ person: { type, jid: ANN, ...more } as never });

// The columns are the case, the expected invitations, the stores' answers and the person. Looking
// up again writes `found` into the person itself, so the contact with the address `former` must
// come out as `ANN`.
test.each<[string, number, Parameters<typeof setChats>[0], ReturnType<typeof person>]>([
  ['a team member', 0, {}, person('USER')],
  ['a contact who is a user', 0, {}, person('CONTACT', { userJid: ANN, conversationPerson: { jid: ANN } })],
  [
    'a contact who has become a user',
    0,
    { found: { userJid: ANN } },
    person('CONTACT', { conversationPerson: { jid: ANN } }),
  ],
  [
    'a contact whose number has passed to another user',
    0,
    { found: { userJid: ANN, conversationPerson: { jid: ANN } } },
    person('CONTACT', { userJid: 'former', conversationPerson: { jid: 'former' } }),
  ],
  ['a customer with a chat', 0, { held: chat }, person('PARTICIPANT')],
  [
    'a customer with a chat that only the service has',
    0,
    { held: { isNew: true }, atService: chat },
    person('PARTICIPANT'),
  ],
  ['a customer without a chat', 1, {}, person('PARTICIPANT')],
  ['a number whose chats are not known', 1, { atService: new Error() }, person('PHONE_NUMBER')],
])('to %s go %i invitations before the chat opens', async (_, count, chats, whom) => {
  setChats(chats);
  expect(await createNewOneToOneConversationWithInvite(whom)).toBe(ANN);
  expect(invited).toHaveBeenCalledTimes(count);
});

test('a contact whom the invitation gives an address can be written to, any other not', async () => {
  setChats({});
  const contact = { type: 'CONTACT', jid: null as string | null, conversationPerson: null as object | null };
  // The invitation succeeds here but leaves the contact without an address, so the call ends as
  // cancelled.
  await expect(createNewOneToOneConversationWithInvite({ person: contact as never })).rejects.toMatchObject({
    cancelled: true,
  });
  // The address is written into the same contact object while the invitation runs, and the code
  // reads it only afterwards.
  invited.mockImplementationOnce(async () =>
    Object.assign(contact, { jid: ANN, conversationPerson: { jid: ANN } }),
  );
  expect(await createNewOneToOneConversationWithInvite({ person: contact as never })).toBe(ANN);
});

test.each([
  ['a user', { userJid: ANN }],
  ['a customer with a chat', { participantJid: ANN }],
])('timeout: a contact who was %s at last can be written to on a dead line, too', async (_, known) => {
  jest.useFakeTimers();
  setChats({ held: chat });
  // This lookup never settles, so only the time limit of 3000 ms can let the call go on. The 5000
  // ms below are past it.
  Object.assign(StoreAwareModel.stores.contactsStore, { lookUpAgain: () => new Promise(() => {}) });
  const opened = createNewOneToOneConversationWithInvite(
    person('CONTACT', { ...known, conversationPerson: { jid: ANN } }),
  );
  await jest.advanceTimersByTimeAsync(5000);
  expect(await opened).toBe(ANN);
  jest.useRealTimers();
});
