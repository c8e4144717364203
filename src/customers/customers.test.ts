/*
 * Tests the customer screens through their models and stores, without rendering a component. Each
 * test starts the app and signs in, then makes single requests fail or come late by spying on the
 * API clients. A second client from signInElsewhere plays a colleague, who changes the same data
 * or checks what was really saved. A model's show() starts its loading and returns the function
 * that hides it again, and the mocked dialogs count the errors that a user would see.
 */
import { waitFor } from '@testing-library/react-native';
import { when } from 'mobx';
import { ChatHosts } from '../app/addresses/chatHosts';
import { parseJid } from '../app/addresses/persistedJid';
import { getChatClient, getCoreClient } from '../app/session/coreClient';
import { getLabelsAction } from '../conversations/conversation/messageOptions';
import { dialogs } from '../platform/dialogs/__mocks__/dialogs';
import { navigateAction } from '../shell/navigation/navigationActions';
import { ScreenNavigation } from '../shell/navigation/ScreenNavigation';
import { signIn, signInElsewhere, startApp } from '../testing/app';
import { CompaniesScreenModel } from './companies/CompaniesScreenModel';
import { CompanyEditScreenModel } from './companies/CompanyEditScreenModel';
import { MergedConversationsScreenModel } from './conversations/MergedConversationsScreenModel';
import { ParticipantConversationsScreenModel } from './conversations/ParticipantConversationsScreenModel';
import { ParticipantDetailsEditScreenModel } from './details/ParticipantDetailsEditScreenModel';
import { ParticipantDetailsScreenModel } from './details/ParticipantDetailsScreenModel';
import { ParticipantEventsScreenModel } from './events/ParticipantEventsScreenModel';
import { ParticipantInfoScreenModel } from './information/ParticipantInfoScreenModel';

/**
 * Signs in and loads one known customer, so that the store can return the participant object that
 * the tests compare with.
 */
async function openCustomer() {
  const stores = await startApp();
  await signIn('agent@example.com');
  const { navigationStore, participantsStore } = stores;
  // The route is read after the dispatch, so the returned navigation belongs to the screen that
  // was just opened.
  const go = (...args: Parameters<typeof navigateAction>) => {
    navigationStore.dispatch(navigateAction(...args));
    return new ScreenNavigation<'participant' | 'csgConversation'>(navigationStore.getActiveRoute());
  };
  await participantsStore.getParticpantDetails('c-sandell');
  return { ...stores, go, participant: participantsStore.getParticipantById('c-sandell')! };
}

/**
 * A colleague's save sends the whole company, so the social links have to be given even where a
 * test is not about them.
 */
const noSocial = { facebook_url: '', twitter_url: '', instagram_url: '', linkedin_url: '' };

// Resets the recorded calls, so that each test counts its alerts from zero. It does not remove
// mocked implementations, which is why lasting failures are ended with mockRestore.
beforeEach(() => {
  jest.clearAllMocks();
});

// Follows one change all the way: chosen on the form, kept after a failed save, saved, seen by a
// colleague, and then overtaken by the colleague's own changes.
test('a customer’s new name and company are visible to the other agents', async () => {
  const { go, navigationStore, participant, participantsStore, userStore } = await openCustomer();
  const place = go('ParticipantDetailsEdit', { participant });
  const form = new ParticipantDetailsEditScreenModel(place);
  form.tempParticipant.lastName = 'Lind';
  form.selectParticipantCompany();
  const companies = new CompaniesScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  const { Csg } = await getCoreClient();
  // The first request for the companies fails. The list has to arrive all the same, with a single
  // alert.
  jest.spyOn(Csg, 'getParticipantCompanies').mockRejectedValueOnce(new Error('down'));
  const hide = companies.show();
  await when(() => !companies.isLoading);
  expect(dialogs.alert).toHaveBeenCalledTimes(1);
  // The search ignores case, also for letters beyond ASCII: "MÅS" finds "Hotel Måsen".
  companies.updateSearchText('MÅS');
  expect(companies.companies.map(({ name }) => name)).toEqual(['Hotel Måsen']);
  companies.onSelectCompany(companies.companies[0]!);
  hide();
  // A second model for the same place stands for a form that is drawn again. It has to find the
  // unsaved name and company, so the draft cannot live in the first model alone.
  const drawnAnew = new ParticipantDetailsEditScreenModel(place);
  expect(drawnAnew.tempParticipant).toMatchObject({ lastName: 'Lind', company: { name: 'Hotel Måsen' } });
  // The draft is separate from the customer, who keeps the old name and company until the save
  // succeeds.
  expect(participant).toMatchObject({ name: 'Birgitta Sandell', companyId: '' });

  // A failed save adds the second alert and leaves both the form and its input in place, so that
  // the same form can be saved again below.
  jest.spyOn(Csg, 'saveParticipantDetails').mockRejectedValueOnce(new Error('down'));
  await form.onSaveParticipantDetailsClick();
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalledTimes(2));
  expect(navigationStore.activeRouteName).toBe('ParticipantDetailsEdit');
  expect(form.tempParticipant.lastName).toBe('Lind');

  await form.onSaveParticipantDetailsClick();
  expect(navigationStore.activeRouteName).not.toBe('ParticipantDetailsEdit');
  expect(participant.company?.name).toBe('Hotel Måsen');
  // The other client asks the server, which shows that the change was sent and not just applied
  // locally.
  const other = await signInElsewhere('hanna@example.com');
  expect(await other.Csg.getParticipantDetails('c-sandell')).toMatchObject({
    last_name: 'Lind',
    participantcompany_id: 'hotel-masen',
  });

  const details = new ParticipantDetailsScreenModel(go('ParticipantDetails', { participant }));
  // The details are read first and sent back whole, so that the colleague changes nothing but the
  // first name. Together with the last name saved above, this gives "Britta Lind".
  const saved = await other.Csg.getParticipantDetails('c-sandell');
  await other.Csg.saveParticipantDetails({
    ...saved,
    profile: saved.profile!,
    address: saved.address!,
    first_name: 'Britta',
  });
  await participantsStore.getParticpantDetails('c-sandell');
  expect(details.customer.name).toBe('Britta Lind');

  // Now the company itself is renamed, while the customer still refers to it by the same id.
  const { company, address } = await other.Csg.getParticipantCompany('hotel-masen');
  await other.Csg.saveParticipantCompany({
    account_id: userStore.accountId!,
    participantcompany_id: 'hotel-masen',
    company: { ...company!, company_name: 'Hotel Trut', social: noSocial },
    address: address!,
  });
  // Showing the details refreshes the company in the background: the screen is not in its loading
  // state, and the new name still arrives.
  details.show();
  expect(details.isLoading).toBe(false);
  await when(() => details.customer.company?.name === 'Hotel Trut');
});

// The second form is opened while the first save is under way, and changes only the first name.
// Its save must not bring back the old last name.
test('race: a customer who is edited again before the first change is saved keeps both changes', async () => {
  const { go, participant } = await openCustomer();
  const place = go('ParticipantDetailsEdit', { participant });
  const first = new ParticipantDetailsEditScreenModel(place);
  first.tempParticipant.lastName = 'Lind';
  // Not awaited here, so that the second form is created before the save has finished.
  const saving = first.onSaveParticipantDetailsClick();
  const second = new ParticipantDetailsEditScreenModel(place);
  second.tempParticipant.firstName = 'Britta';
  await saving;
  await second.onSaveParticipantDetailsClick();
  expect(participant.name).toBe('Britta Lind');
});

// Covers creating a company, a failed attempt to save it, and an edit that meets a colleague's
// edit of the same company.
test('a company needs a name, stays on its form until it is saved, and keeps a colleague’s changes', async () => {
  const { companiesStore, go, navigationStore, userStore } = await openCustomer();
  const form = new CompanyEditScreenModel(go('ParticipantCompanyEdit'));
  form.onChangeText('city', 'Ystad');
  // A single space is trimmed to nothing, so it does not count as a name.
  form.onChangeText('name', ' ');
  expect(form.isFormValid).toBe(false);
  form.onChangeText('name', 'Harbour Café');
  expect(form.isFormValid).toBe(true);

  const { Csg } = await getCoreClient();
  // After the failure the form has to be usable again: the second click is ignored if
  // saveInProgress is still set.
  jest.spyOn(Csg, 'saveParticipantCompany').mockRejectedValueOnce(new Error('down'));
  await form.onSaveClick();
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalledTimes(1));
  expect(navigationStore.activeRouteName).toBe('ParticipantCompanyEdit');
  await form.onSaveClick();
  expect(navigationStore.activeRouteName).not.toBe('ParticipantCompanyEdit');

  const [company] = companiesStore.renderedCompanies;
  expect(company).toMatchObject({ name: 'Harbour Café', city: 'Ystad' });
  // This form is filled before the colleague saves, so it still holds the city Ystad and no
  // website. The user changes only the country.
  const change = new CompanyEditScreenModel(go('ParticipantCompanyEdit', { company }));
  change.country.name = 'Sweden';
  const colleague = await signInElsewhere('hanna@example.com');
  await colleague.Csg.saveParticipantCompany({
    account_id: userStore.accountId!,
    participantcompany_id: company!.id!,
    company: { company_name: 'Harbour Café', website: 'harbour.example', social: noSocial },
    address: { city: 'Simrishamn', country: '' },
  });
  // The save has to send the country without putting the outdated city and website back. The
  // result combines both edits: the colleague's Simrishamn and website, and the user's Sweden.
  await change.onSaveClick();
  // Editing replaces the company in the list and does not add a second one.
  expect(companiesStore.renderedCompanies).toHaveLength(1);
  expect(companiesStore.getCompanyById(company!.id)).toMatchObject({
    website: 'harbour.example',
    city: 'Simrishamn',
    country: 'Sweden',
  });
});

// Opening the country screen during the save keeps the form from being left, so the user can save
// it again.
test('duplicate: a new company that is saved twice, since its form stayed open, is created once', async () => {
  const { companiesStore, go } = await openCustomer();
  const form = new CompanyEditScreenModel(go('ParticipantCompanyEdit'));
  form.onChangeText('name', 'Harbour Café');
  // The save is started but not awaited, so that the next line opens another screen while it is
  // still running.
  const saving = form.onSaveClick();
  form.onChooseCountryClick();
  await saving;
  form.country.name = 'Sweden';
  // By now the form has the id that the first save returned, so this save changes that company.
  await form.onSaveClick();
  // Loading the list from the server would reveal a second company that the local list does not
  // know about. Only one is expected, with the country from the second save.
  await companiesStore.loadCompanies();
  const saved = companiesStore.renderedCompanies.filter(({ name }) => name === 'Harbour Café');
  expect(saved.map(({ country }) => country)).toEqual(['Sweden']);
});

// Deleting has two unusual ends: a failed request must keep the company, and a company that is
// already gone must not count as a failure.
test('a company stays in the list when deleting fails, and leaves it when a colleague has deleted it', async () => {
  const { companiesStore } = await openCustomer();
  const company = await companiesStore.loadCompany('hotel-masen');
  const { Csg } = await getCoreClient();
  jest.spyOn(Csg, 'deleteParticipantCompany').mockRejectedValueOnce(new Error('down'));
  // The error reaches the caller, and the company is removed from the list only after the server
  // has answered.
  await expect(companiesStore.removeCompany(company)).rejects.toThrow('down');
  expect(companiesStore.renderedCompanies).toEqual([company]);

  // The colleague deletes it first, so the request that follows concerns a company that the server
  // no longer has. It still resolves and clears the list.
  const colleague = await signInElsewhere('hanna@example.com');
  await colleague.Csg.deleteParticipantCompany('hotel-masen');
  await companiesStore.removeCompany(company);
  expect(companiesStore.renderedCompanies).toEqual([]);
});

// Two requests fail here for different lengths of time, which shows that each is retried by itself
// and reported once.
test('retry: a customer’s details and events are reloaded after a failure, which is shown once', async () => {
  const { csgConversationsStore, go, participant } = await openCustomer();
  const csgConversation = await csgConversationsStore.initIncomingConversation({
    jid: parseJid(`case-1@${ChatHosts.CSG_HOST}`),
  });
  const [{ Csg, EventsService }, { CSG }] = await Promise.all([getCoreClient(), getChatClient()]);
  // The details fail one time only, while the conversations fail until mockRestore is called.
  jest.spyOn(Csg, 'getParticipantDetails').mockRejectedValueOnce(new Error('down'));
  const down = jest.spyOn(CSG, 'conversationsByParticipant').mockRejectedValue(new Error('down'));
  const info = new ParticipantInfoScreenModel(go('ParticipantInfo', { csgConversation }));
  const hideInfo = info.show();
  // One alert for each of the two failing requests.
  await waitFor(() => expect(dialogs.alert).toHaveBeenCalledTimes(2));
  // After the failures the screen stops loading and keeps the customer it already had. The unknown
  // number of conversations is an empty text, not a zero.
  expect(info).toMatchObject({ isLoading: false, customer: participant, conversationsNumber: '' });
  // The retry of the details brings a new customer object. The longer timeout leaves room for the
  // pause before the retry.
  await waitFor(() => expect(info.customer).not.toBe(participant), { timeout: 3000 });
  const loaded = info.customer;
  down.mockRestore();
  await waitFor(() => expect(info.conversationsNumber).toBe('4'), { timeout: 5000 });
  // A new object would make the screens that were opened from here reload.
  expect(info.customer).toBe(loaded);
  // Still two: the failures during the retries were not shown again.
  expect(dialogs.alert).toHaveBeenCalledTimes(2);
  hideInfo();

  jest.spyOn(EventsService, 'getParticipantEvents').mockRejectedValueOnce(new Error('down'));
  const events = new ParticipantEventsScreenModel(go('ParticipantEvents', { participant }));
  const hideEvents = events.show();
  // Waits for the failing call, so that the next check sees the state after the request was made
  // and before a retry has succeeded.
  await waitFor(() => expect(EventsService.getParticipantEvents).toHaveBeenCalled());
  expect(events.customer.isEventsLoaded).toBe(false);
  await when(() => events.customer.isEventsLoaded);
  expect(events.customer.events).not.toEqual([]);
  hideEvents();
});

// The failure is set up before signing in, because the inbox loads its customers as part of that.
test('retry: customers who failed to load with the inbox are loaded later', async () => {
  const { csgConversationsStore } = await startApp();
  const { Csg } = await getCoreClient();
  const down = jest.spyOn(Csg, 'getParticipantDetails').mockRejectedValue(new Error('down'));
  await signIn('agent@example.com');
  await when(() => csgConversationsStore.conversations.size > 0);
  const [conversation] = csgConversationsStore.conversations.values();
  // The conversation is in the inbox even though its customer could not be loaded.
  expect(conversation!.participant).toBeUndefined();
  down.mockRestore();
  await waitFor(() => expect(conversation!.participant).toBeDefined(), { timeout: 3000 });
});

// The page of conversations is fetched before the conversation is taken but arrives afterwards, so
// it describes an outdated state.
test('stale response: a conversation that is taken while its customer’s conversations are loaded stays taken', async () => {
  const { csgConversationsStore, participant, participantsStore } = await openCustomer();
  const conversation = await csgConversationsStore.initIncomingConversation({
    jid: parseJid(`case-1@${ChatHosts.CSG_HOST}`),
  });
  const { CSG } = await getChatClient();
  // The real function is kept before the spy replaces it, so that the mock can still ask for a
  // genuine page.
  const ask = CSG.conversationsByParticipant;
  jest.spyOn(CSG, 'conversationsByParticipant').mockImplementationOnce(async (query) => {
    const page = await ask(query);
    await csgConversationsStore.assignConversation(conversation);
    // Holds the old page back until the assignment has reached the conversation; returned earlier,
    // it would not be outdated.
    await when(() => conversation.isAssignedToMe);
    return page;
  });
  await participantsStore.getParticipantConversations(participant);
  // The customer's list has to hold the very object that the inbox uses. A copy made from the page
  // could show a different state.
  expect(participant.conversations.get('case-1')).toBe(conversation);
  expect(conversation.isAssignedToMe).toBe(true);
});

// Checks the recovery after a failure for both views, then where an action on a merged message
// leads, and at last when paging stops.
test('retry: past conversations are reloaded after a failure, in the list and in the merged view', async () => {
  const { go, participant } = await openCustomer();
  const { CSG } = await getChatClient();
  jest.spyOn(CSG, 'conversationsByParticipant').mockRejectedValueOnce(new Error('down'));
  const list = new ParticipantConversationsScreenModel(go('ParticipantConversations', { participant }));
  const hideList = list.show();
  expect(list.conversations).toBeUndefined();
  await when(() => !!list.conversations);
  // The ids are not in text order in either direction: sorted downwards as text, case-9 would come
  // before case-11.
  expect(list.conversations!.map(({ id }) => id)).toEqual(['case-11', 'case-10', 'case-9', 'case-1']);
  hideList();

  const getMessages = jest.spyOn(CSG, 'getMessages').mockRejectedValueOnce(new Error('down'));
  const all = new MergedConversationsScreenModel(go('ParticipantMergedConversations', { participant }));
  const hideAll = all.show();
  await when(() => !!all.conversation);
  // The first call fails and the second one succeeds, so there was exactly one retry.
  expect(getMessages).toHaveBeenCalledTimes(2);
  const { messages } = all.conversation!;
  expect(messages[0]!.body).toBe('Asked by phone about gift cards.');

  const navigate = jest.fn();
  const place = { conversation: all.conversation!, direction: 'in', subConversation: undefined } as const;
  // Choosing labels for a message in the merged view has to open the conversation that the message
  // belongs to, here case-11, and not the merged one.
  getLabelsAction({ ...place, message: messages[0]!, navigate })!();
  const [, { csgConversation }] = navigate.mock.lastCall!;
  expect(csgConversation.id).toBe('case-11');

  const merged = all.conversation!;
  // Marks the merged conversation as incomplete again, so that reaching the end has something to
  // load.
  merged.isExploited = false;
  const getMore = jest.spyOn(participant, 'getMergedMessages').mockImplementation(async () => {
    // The current call is already counted when this runs, so the first call leaves the
    // conversation incomplete and the second completes it.
    merged.isExploited = getMore.mock.calls.length === 2;
    return merged;
  });
  all.onListEndReached();
  all.onListEndReached();
  await when(() => merged.isExploited);
  // Once everything is loaded, reaching the end makes no further request, so the count stays at
  // two.
  all.onListEndReached();
  expect(getMore).toHaveBeenCalledTimes(2);
  hideAll();
});
