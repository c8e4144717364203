/*
 * Tests accounts, phones, invitations, contacts, companies, labels and customer events through
 * signed-in clients, as an app would use them. A new service is started before each test and
 * stopped after it, so no test sees the data of another. What comes from outside, such as an SMS
 * or a customer's visit, is played through `service.control`, which also shows the letters that
 * the service has sent. The tests judge by answers and signals, not by the contents of tables.
 */
import type { Phone, PhoneUpdate, UserUpdate } from 'core-client';
import { startService } from './testing/clients.ts';

/**
 * The empty object only satisfies the types. The functions exist once `beforeEach` has run, so
 * they can't be called while the tests are being declared.
 */
let { service, signIn, stop } = {} as ReturnType<typeof startService>;

beforeEach(() => {
  // The outer brackets are needed, as a statement that starts with a brace would be read as a
  // block.
  ({ service, signIn, stop } = startService());
});
afterEach(() => stop());

const number = '+46701740690';

// Zoe first reaches Noam in two ways, by chat and by SMS from a number that isn't yet known as
// hers. Only with both conversations in place is there something to join when she verifies the
// number.
test('a verified number leads to its owner, and joins their conversations', async () => {
  const [noam, zoe] = await Promise.all([signIn('noam'), signIn('zoe')]);
  noam.chat.sendMessage({
    id: 'm1',
    to: 'zoe@chat.kalvora.example',
    body: 'Hi',
    type: 'chat',
    references: [],
    acknowledgedStatus: 'SENT',
  });
  // Waits until the service has the chat message, so that its conversation exists before the SMS
  // arrives.
  await noam.next('kv:message:ack');
  service.control.smsArrives({ from: number, to: 'noam', text: 'Zoé here' });

  // The client claims that the number is verified. That must have no effect: findUser still finds
  // nobody until the code has been entered.
  const phones = { updated: [{ phnum: number, verified: 'yes' as const }], removed: [] };
  await zoe.client.User.updateUserData({ email: 'zoe@example.com', title: '', phones }, 'zoe');
  expect(await noam.client.User.findUser({ phone: [number] })).toEqual([]);

  const { auth_id: authId } = await zoe.client.Auth.verifyMobileNumber(number);
  // The code is the first run of six digits in the message to this number.
  const code = /\d{6}/.exec(service.control.letters({ recipient: number })[0]!.body)![0];
  expect(await zoe.client.Auth.verifySmsAuth({ authId, code })).toEqual({ status: true });
  expect(await noam.client.User.findUser({ phone: [number] })).toHaveLength(1);
  const joined = await noam.next('kv:merge-view-modified');
  // One entry for each of the two conversations, and the same `merge_view_id` in both shows that
  // they are joined.
  expect(joined).toHaveLength(2);
  expect(joined[0]!.merge_view_id).toBe(joined[1]!.merge_view_id);
  const { items, rsm } = await noam.chat.getMergeViews({});
  // The joined pair counts as one view but is listed as two items, so the count is one lower: 3
  // items would give 2.
  expect(rsm.count).toBe(items.length - 1);
});

test('a code only verifies the number to which it was sent', async () => {
  const { Auth, User } = (await signIn('noam')).client;
  const [own, foreign] = [number, '+46701740691'];
  const save = (phone: PhoneUpdate) =>
    User.updateUserData(
      { email: 'noam@example.com', title: '', phones: { updated: [phone], removed: [] } },
      'noam',
    );
  const phones = (await save({ phnum: own })).phones as Phone[];
  const { auth_id: authId } = await Auth.verifyMobileNumber(own);
  // The phone keeps its id but gets another number after the code has been sent. The code then
  // proves nothing about the new number, so it must fail and leave that number without an owner.
  await save({ phone_id: phones.find(({ phnum }) => phnum === own)!.phone_id, phnum: foreign });
  const code = /\d{6}/.exec(service.control.letters({ recipient: own })[0]!.body)![0];
  expect(await Auth.verifySmsAuth({ authId, code })).toEqual({ status: false });
  expect(await User.findUser({ phone: [foreign] })).toEqual([]);
});

// Noam sends all of these changes, and the last value of a row is the user id that he names. The
// casts let the table hold forms that the types don't allow, so that it is the service that has to
// refuse them.
test.each<[string, UserUpdate, string]>([
  [
    'an e-mail address of somebody else',
    { email: 'zoe@example.com', title: 'X', phones: { updated: [], removed: [] } },
    'noam',
  ],
  [
    'a phone of somebody else',
    {
      email: 'noam@example.com',
      title: 'X',
      phones: { updated: [], removed: [{ phone_id: 'agent-mobile' }] },
    },
    'noam',
  ],
  [
    'a number that is none',
    { email: 'noam@example.com', title: 'X', phones: { updated: [{ phnum: '12' }], removed: [] } },
    'noam',
  ],
  ['a country that is none', { location: { country: 'Atlantis' } } as UserUpdate, 'noam'],
  ['somebody else’s data', { max_conversations: 9 }, 'zoe'],
  ['a record of no known form', { type: 'admin' } as unknown as UserUpdate, 'noam'],
])('a change with %s is refused, and nothing is saved', async (_name, update, userId) => {
  const { client } = await signIn('noam');
  // The team list is compared before and after. The title 'X' differs from an empty one on
  // purpose, because the title is written before the phones are checked: a refused phone has to
  // undo it, too.
  const before = await client.User.getUserTeam(['phones']);
  await expect(client.User.updateUserData(update, userId)).rejects.toThrow();
  expect(await client.User.getUserTeam(['phones'])).toEqual(before);
});

test('only admins can name the company, invite to the team, and see and withdraw invitations', async () => {
  const [admin, noam] = await Promise.all([signIn('admin'), signIn('noam')]);
  const invitation = { team_id: 'brightwater', invitee_list: [{ invitee_email: 'ada@example.org' }] };
  await expect(noam.client.InviteService.sendInvite(invitation)).rejects.toThrow('admins');
  await expect(noam.client.Account.saveCompanyProfile({ name: 'Mine' })).rejects.toThrow('administrator');
  await admin.client.InviteService.sendInvite(invitation);
  // Inviting the same address again sends another letter but adds no second invitation, as the
  // list below shows.
  await admin.client.InviteService.sendInvite(invitation);
  const taken = { ...invitation, invitee_list: [{ invitee_email: 'saga@example.com' }] };
  // A taken address doesn't reject the request. The failure is in the status of its entry, so
  // other invitees could still succeed.
  expect(await admin.client.InviteService.sendInvite(taken)).toMatchObject([{ status: 'failed' }]);
  const { invitation_list } = await admin.client.User.getUserTeam(['phones']);
  expect(invitation_list).toEqual([{ id: expect.any(String), invitee_email: 'ada@example.org' }]);
  // For others the field is missing altogether, not just empty.
  expect(await noam.client.User.getUserTeam(['phones'])).not.toHaveProperty('invitation_list');

  const [{ id }] = invitation_list as [{ id: string }];
  await expect(noam.client.InviteService.cancelInvite(id)).rejects.toThrow('admins');
  await admin.client.InviteService.resendInvite(id);
  // Two letters are from the two calls of sendInvite and the third is from resendInvite.
  expect(service.control.letters({ recipient: 'ada@example.org' })).toHaveLength(3);
  await admin.client.InviteService.cancelInvite(id);
  await expect(admin.client.InviteService.resendInvite(id)).rejects.toThrow('no such invitation');
});

test('contacts are matched with users and customers, from the address books of all the user’s devices', async () => {
  const { ContactService } = (await signIn('noam')).client;
  const type = { value: 'mobile', label: 'mobile' };
  const contact = (mobile_contact_id: string, name: string, phone_number: string) => ({
    mobile_contact_id,
    name,
    company_name: '',
    homepage: '',
    birth_date: '',
    phone_numbers: [{ phone_number, type }],
    email_addresses: [],
    addresses: [],
  });
  // Sends an address book as a single batch and returns the entries that were taken over, in the
  // order of `saved`, on which the tests below rely.
  const upload = async (device_id: string, saved: ReturnType<typeof contact>[], removed: string[] = []) => {
    const batch = { batch_id: `${device_id}-1`, batch_size: saved.length, contacts_size: saved.length };
    const contacts_batch = { device_id, saved, removed };
    return (await ContactService.synchronizeContactsBatch({ ...batch, contacts_batch }, false)).succeeded!;
  };
  const names = async () => (await ContactService.getSynchronizedContacts(0)).data.map(({ name }) => name);

  const ingrid = await upload('phone', [
    contact('1', 'Ingrid', '070-174 06 05'),
    contact('2', 'Nobody', '070-1'),
  ]);
  // '070-174 06 05' is found as +46701740605, the number of the admin. '070-1' matches nobody, but
  // the contact is kept without a user.
  expect(ingrid.map(({ user_id }) => user_id)).toEqual(['admin', undefined]);
  expect((await ContactService.searchContacts('+46701740605')).data).toHaveLength(1);

  const [birgitta, same] = await upload('tablet', [
    contact('1', 'Birgitta', '+46701740646'),
    contact('2', 'Ingrid', '070-174 06 05'),
  ]);
  // This number belongs to a customer, so the contact gets the address of a participant.
  expect(birgitta!.participant_jid).toBe('c-sandell@customers.kalvora.example');
  // The same name and number from a second device is the same contact, which is why Ingrid is
  // listed once below although both devices have her.
  expect(same!.contact_id).toBe(ingrid[0]!.contact_id);
  expect(await names()).toEqual(['Birgitta', 'Ingrid', 'Nobody']);

  // The ids of contacts count per device. Removing '1' from the tablet takes away Birgitta but not
  // the phone's Ingrid, who also has the id '1', and the new name for '2' splits the contact that
  // both devices shared.
  await upload('tablet', [contact('2', 'Ingrid at work', '070-174 06 05')], ['1']);
  expect(await names()).toEqual(['Ingrid', 'Ingrid at work', 'Nobody']);

  expect(await ContactService.resumeSynchronization('phone')).toEqual({
    device_id: 'phone',
    batch_content_ids: ['phone-1'],
  });
  // A device that the service doesn't know is given another id than the one it sent.
  expect((await ContactService.resumeSynchronization('new')).device_id).not.toBe('new');
});

test('companies belong to an account, and a customer whose company is deleted keeps the other details', async () => {
  const [admin, stranger] = await Promise.all([signIn('admin'), signIn('saga')]);
  const { Csg } = admin.client;
  const social = { facebook_url: '', twitter_url: null, instagram_url: '', linkedin_url: '' };
  const input = {
    account_id: 'brightwater',
    company: { company_name: 'Harbour Café', website: '', social },
    address: { city: 'Ystad', country: null },
  };
  const { participantcompany_id: id, address } = await Csg.saveParticipantCompany(input);
  // A country that is null comes back as an empty string.
  expect(address).toEqual({ city: 'Ystad', country: '' });
  await expect(Csg.saveParticipantCompany({ ...input, account_id: 'lindqvist' })).rejects.toThrow();

  const others = stranger.client.Csg;
  expect(await others.getParticipantCompanies()).toEqual([]);
  await expect(others.deleteParticipantCompany(id)).rejects.toThrow();
  // Naming one's own account isn't enough: the id belongs to a company of another account, which
  // must not be taken over by saving it.
  await expect(
    others.saveParticipantCompany({ ...input, account_id: 'lindqvist', participantcompany_id: id }),
  ).rejects.toThrow();

  const { profile, address: home, ...sandell } = await Csg.getParticipantDetails('c-sandell');
  const update = { ...sandell, profile: profile!, address: home!, participantcompany_id: id };
  await Csg.saveParticipantDetails(update);
  await Csg.deleteParticipantCompany(id);
  expect((await Csg.getParticipantCompanies()).map((company) => company.participantcompany_id)).not.toContain(
    id,
  );
  // Race: an agent had the form open.
  await Csg.saveParticipantDetails({ ...update, last_name: 'Sandell-Lind' });
  // The form still names the deleted company. Saving must work nevertheless: the new last name is
  // kept, and the link to the company stays empty.
  expect(await Csg.getParticipantDetails('c-sandell')).toMatchObject({
    last_name: 'Sandell-Lind',
    participantcompany_id: '',
  });
});

// One row names another user of the same team, the other a foreign account. Noam may make labels
// for neither.
test.each([
  ['user', 'zoe'],
  ['account', 'lindqvist'],
] as const)('nobody makes labels for another %s', async (owner_type, owner_id) => {
  const { LabelService } = (await signIn('noam')).client;
  const label = { color: '#123456', name: { default: 'Late' }, visibility: { default: true }, category: '' };
  await expect(LabelService.createLabelType({ ...label, owner_type, owner_id })).rejects.toThrow('belong');
});

test('a customer’s events are listed for their own company only, the latest first', async () => {
  const [agent, stranger] = await Promise.all([signIn('agent'), signIn('saga')]);
  const { conversation, customer } = service.control.customerWrites({ text: 'Hello?', name: 'Nils' });
  service.control.customerVisits({ customer, page: 'https://brightwater.example/geese' });
  await agent.chat.CSG.closeConversation('team', conversation);
  const query = { 'participant-id': customer };
  const events = await agent.client.EventsService.getParticipantEvents(query);
  // Only the values of the details are compared, not their names. The order is the reverse of what
  // happened: first the message, then the visit, and last the closing of the conversation.
  expect(events.map(({ _source }) => Object.values(_source['event-details']))).toEqual([
    ['chat-ended', conversation],
    ['navigation', 'https://brightwater.example/geese'],
    ['chat-started', 'Hello?'],
  ]);
  // A user of another company gets an error and not an empty list.
  await expect(stranger.client.EventsService.getParticipantEvents(query)).rejects.toThrow();
});
