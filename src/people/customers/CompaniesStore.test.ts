/*
 * Tests the store of customers' companies against a fake service that is reached through a mocked
 * user store. The cases cover the order of the list, requests that overlap or fail, and answers
 * that arrive after a sign-out.
 */
import type { Company as CompanyRecord } from 'core-client';
import { setStores } from '../../testing/stores';
import { CompaniesStore } from './CompaniesStore';
import { Company } from './Company';

const service = {
  getParticipantCompany: jest.fn(),
  getParticipantCompanies: jest.fn(),
  saveParticipantCompany: jest.fn(),
};

let store: CompaniesStore;
type Request = (client: { Csg: typeof service }) => Promise<unknown>;
const userStore = { accountId: 'account', ask: jest.fn() };

beforeEach(() => {
  jest.resetAllMocks();
  store = new CompaniesStore();
  setStores({ userStore });
  // Passes the fake client straight to the request, so a test can decide per service method what
  // comes back.
  userStore.ask.mockImplementation((request: Request) => request({ Csg: service }));
  service.getParticipantCompanies.mockResolvedValue([record('1', 'beta'), record('2', 'Alpha'), record('3')]);
});

/**
 * Without a name the company part is left out altogether, which the store shows as a null name.
 */
function record(id: string, company_name?: string): CompanyRecord {
  return {
    participantcompany_id: id,
    ...(company_name && { company: { company_name, website: '' } }),
  };
}

const names = () => store.renderedCompanies.map(({ name }) => name);

test('companies are listed by name, and stay when the list cannot be loaded again', async () => {
  await store.loadCompanies();
  // The company without a name comes first, and case is ignored: by character code 'beta' would
  // still follow 'Alpha', but so does the service's order not matter here.
  expect(names()).toEqual([null, 'Alpha', 'beta']);

  service.getParticipantCompanies.mockRejectedValueOnce(new Error('down'));
  await expect(store.loadCompanies()).rejects.toThrow('down');
  // The ids keep the order in which the service sent them, not the sorted one.
  expect(store).toMatchObject({ companiesLoadState: 'NOT_LOADED', currentCompaniesIdsList: ['1', '2', '3'] });
  expect(store.getCompaniesByIds(['x', '1']).map((company) => company?.name)).toEqual([undefined, 'beta']);
});

test('race: a request that fails late doesn’t hide the list that another one has loaded', async () => {
  let fail = () => {};
  service.getParticipantCompanies.mockReturnValueOnce(
    new Promise((_resolve, reject) => {
      // Keeps the rejection in hand, so that the first request can fail after the second has
      // finished.
      fail = () => reject(new Error('down'));
    }),
  );
  const late = store.loadCompanies();
  await store.loadCompanies();
  fail();
  await expect(late).rejects.toThrow('down');
  expect(store.companiesLoadState).toBe('LOADED');
});

test.each([
  ['the list', () => store.loadCompanies()],
  ['one company', () => store.loadCompany('1')],
  ['a saved one', () => store.saveCompany(new Company())],
])('stale response: %s that comes after a sign-out is dropped', async (_what, ask) => {
  service.getParticipantCompany.mockResolvedValue(record('1', 'beta'));
  service.saveParticipantCompany.mockResolvedValue(record('1', 'beta'));
  // The request reaches the service and is answered, but the caller gets a rejection instead. The
  // store stays empty only if it writes nothing before this promise has resolved.
  userStore.ask.mockImplementation(async (request: Request) => {
    await request({ Csg: service });
    throw new Error('signed out');
  });
  await expect(ask()).rejects.toThrow('signed out');
  expect(store.companies.size).toBe(0);
});
