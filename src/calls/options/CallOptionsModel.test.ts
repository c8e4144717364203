/*
 * Drives CallOptionsModel against the store from startCalls, with service, SIM and dialogs mocked.
 * open() merges a test's props into the shared object, triggers the model and lets pending
 * promises settle; the test then reads the options or presses one. The cases cover which options
 * are offered, how prices are composed, late and failing answers, and the ways in which a call
 * begins. The order of steps matters in the tests of late answers, where a promise is held back
 * until the user has closed or reopened the sheet.
 */
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { PhoneNumberPerson } from '../../people/members/PhoneNumberPerson';
import type { PhoneNumber } from '../../people/phones/PhoneNumber';
import { UserPhone } from '../../people/phones/UserPhone';
import { Person } from '../../people/team/Person';
import { sim } from '../../platform/calls/__mocks__/sim';
import { permissionsToGrant } from '../../platform/device/__mocks__/permissions';
import { dialogs } from '../../platform/dialogs/__mocks__/dialogs';
import {
  ANN,
  BEN,
  locationService,
  outgoing,
  place,
  raise,
  service,
  settle,
  startCalls,
} from '../../testing/steeredCalls';
import type { CallsStore } from '../CallsStore';
import { CallThruAccessNumber } from '../modes/CallThruAccessNumber';
import { CallOptionsModel, type CallOptionsProps } from './CallOptionsModel';

// Jest lifts this call above the imports, so the factory has to require its module itself.
jest.mock('../../app/session/coreClient', () => require('../../testing/steeredCalls').coreClient);

const OWN_PHONE = { number: '+4670000' };

let store: CallsStore;
let userStore: { callBackPhone?: object; simCountry: object };
let props: CallOptionsProps;

beforeEach(async () => {
  jest.clearAllMocks();
  userStore = { callBackPhone: OWN_PHONE, simCountry: { current: 'SE', home: 'SE', isDifferent: false } };
  store = await startCalls({
    userStore: {
      jid: 'me@chat.example',
      uniqueLocalId: '1',
      throwIfOtherUser() {},
      location: {},
      ...userStore,
    },
    contactsStore: { renderedContacts: [], filterContactsByJid: () => [] },
    locationStore: { getCountryByShortCountryCode: () => ({ longCode: 'SWE' }) },
    notificationsStore: { addTextNotification: jest.fn() },
  });
  // startCalls got a spread copy, so from here on the variable points to the store's own object;
  // else a test that removes callBackPhone would not reach the model.
  userStore = StoreAwareModel.stores.userStore as never;
  const accessNumber = new CallThruAccessNumber();
  Object.assign(accessNumber, { countryCode: 'SWE', displayNumber: '08-123 45' });
  store.callThruAccessNumbers = [accessNumber];
  // Prices grow with the place in the request: 0.01 for the first number, 0.02 for the second,
  // 0.03 for the third. This shows which number a price was taken from.
  service.prices.mockImplementation(async ({ numbers }) => ({
    currency: 'USD',
    prices: numbers.map((_, place) => (place + 1) / 100),
  }));
  props = { visible: true, navigate: jest.fn(), onClose: jest.fn() };
});

afterEach(() => store.endAllCalls());

function personWith(...numbers: string[]): Person {
  const person = new Person();
  Object.assign(person, { jid: ANN, firstName: 'Ann' });
  person.phones = numbers.map((number) => Object.assign(new UserPhone(), { number, type: 'regular' }));
  return person;
}

async function open(more: Partial<CallOptionsProps>): Promise<CallOptionsModel> {
  // Object.assign returns props itself, so a test that changes props later changes what the model
  // reads.
  const options = new CallOptionsModel(Object.assign(props, more));
  options.callOptionsTriggered();
  await settle();
  return options;
}

test('a colleague is called for free, or at a number in one way and then in the other', async () => {
  const options = await open({ person: personWith('+461', '+462') });
  // The numbers stay behind the second option as long as the short view offers the free call.
  expect(options.options).toEqual(['free-call', 'call-show-more-options']);
  options.showMoreOptions();
  expect(options.options).toEqual([
    'free-call',
    { number: '+461', price: 'Internet call + local call $0.01/min' },
    { number: '+462', price: 'Internet call + local call $0.02/min' },
    'call-options-details',
  ]);
  // Call-back also costs the leg to the user's own phone, sent as the third number: 0.01 + 0.03
  // makes $0.04 and 0.02 + 0.03 makes $0.05.
  store.defaultMobileCallMode = 'MOBILE_CALL_BACK';
  options.showDetails();
  await settle();
  expect(options.options).toEqual([
    { number: '+461', price: '$0.04/min' },
    { number: '+462', price: '$0.05/min' },
  ]);
});

test.each([
  ['a number', { phoneNumber: '+461' }, {}, [{ number: '+461' }, 'call-show-more-options']],
  ['a number that is none', { phoneNumber: '12' }, {}, ['no-contact']],
  [
    "somebody's number",
    { person: new PhoneNumberPerson('+461@number.example') },
    {},
    [{ number: '+461' }, 'call-show-more-options'],
  ],
  ['a colleague without numbers', { person: personWith() }, {}, ['free-call']],
  [
    'a number when nobody can be called back',
    { phoneNumber: '+461' },
    { defaultCallMode: 'MOBILE', defaultMobileCallMode: 'MOBILE_CALL_BACK' },
    ['no-contact'],
  ],
])('the first options for %s', async (_, person, modes, expected) => {
  // Without an own phone the mobile network is no alternative to an internet call, and call-back
  // is impossible, which the last case expects.
  userStore.callBackPhone = undefined;
  Object.assign(store, modes);
  const options = await open(person);
  expect(options.options).toMatchObject(expected);
});

test('without an answer nobody is told that a number can’t be called', async () => {
  service.prices.mockRejectedValueOnce({ message: 'Out of order' });
  const options = await open({ phoneNumber: '+461' });
  expect(props.onClose).toHaveBeenCalled();
  // Loading stays on, so the closing sheet doesn't turn to 'no-contact' for a moment.
  expect(options.loading).toBe(true);
  options.onCallOptionsHide();
  // The alert gets 50 ms to appear, and exactly one is expected although the model hands the error
  // over twice.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(dialogs.alert.mock.calls).toEqual([['Error', 'Out of order']]);
});

test('stale response: prices for an earlier opening are not shown', async () => {
  const late = Promise.withResolvers<{ currency: string; prices: number[] }>();
  service.prices.mockReturnValueOnce(late.promise);
  const options = await open({ phoneNumber: '+461' });
  props.phoneNumber = '+462';
  // The second opening raises the reload counter, so the first answer, released below, no longer
  // counts.
  options.callOptionsTriggered();
  await settle();
  late.resolve({ currency: 'USD', prices: [1] });
  await settle();
  expect([...options.phones.keys()]).toEqual(['+462']);
});

test('during another call the user is asked first', async () => {
  await place({ jid: BEN });
  // The accepted call to Ben becomes the active one, which makes the guard ask.
  raise('jingle:accepted', outgoing[0]!);
  const options = await open({ person: personWith() });
  options.onStartUserCall();
  expect([options.isSheetVisible, options.guard.differentCallDialogVisible]).toEqual([false, true]);
  options.closeDialog();
  expect(options.guard.differentCallDialogVisible).toBe(false);
  expect(store.getCallByJid(ANN)).toBeUndefined();

  options.onStartUserCall();
  // The person was taken when the option was pressed, so losing the prop while the question is
  // open doesn't matter.
  props.person = null;
  options.guard.continueDifferentCall();
  await settle();
  const call = store.getCallByJid(ANN)!;
  expect([store.getCallByJid(BEN)!.state, call.state]).toEqual(['ON_HOLD', 'CALLING_OUTGOING']);
  expect(props.navigate).toHaveBeenCalledWith('Call', expect.objectContaining({ callId: call.id }));
});

describe('over the mobile network', () => {
  beforeEach(() => {
    store.defaultCallMode = 'MOBILE';
    permissionsToGrant.add('CALL_PHONE');
  });

  test('the phone dials the access number, and nothing but its digits', async () => {
    const options = await open({ phoneNumber: '+461' });
    options.onStartPhoneCall('+461');
    await settle();
    expect(service.makeCallThruCall).toHaveBeenCalledWith(OWN_PHONE.number, '+461');
    // The access number '08-123 45' loses its dash and blank on the way to the dialler.
    expect(sim.makeDirectCall).toHaveBeenCalledWith('0812345');
    expect(props.onClose).toHaveBeenCalledWith(true);
  });

  test('race: nobody is called after the user has closed the sheet', async () => {
    const options = await open({ phoneNumber: '+461' });
    const late = Promise.withResolvers<void>();
    service.makeCallThruCall.mockReturnValueOnce(late.promise as never);
    options.onStartPhoneCall('+461');
    // Lets the call get as far as the held-back request, so that closing falls between the request
    // and the dialling.
    await settle();
    options.closeDialog();
    late.resolve();
    await settle();
    expect(sim.makeDirectCall).not.toHaveBeenCalled();
  });

  test('without an access number there is an alert and no call', async () => {
    // An empty list makes the model ask the service again, and no number comes of it.
    store.callThruAccessNumbers = [];
    const options = await open({ phoneNumber: '+461' });
    options.onStartPhoneCall('+461');
    await settle();
    expect(service.makeCallThruCall).not.toHaveBeenCalled();
    expect(props.onClose).not.toHaveBeenCalled();
    expect(options.loading).toBe(false);
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(dialogs.alert).toHaveBeenCalled();
  });

  test('the service calls the user back', async () => {
    store.defaultMobileCallMode = 'MOBILE_CALL_BACK';
    const options = await open({ phoneNumber: '+461' });
    options.onStartPhoneCall('+461');
    await settle();
    expect(service.makeCallBackCall).toHaveBeenCalledWith(OWN_PHONE.number, '+461');
    expect(props.onClose).toHaveBeenCalledWith(true);
  });
});

test('the country of an unfinished number is looked up', async () => {
  // The lookup completes '12' to '+4612', and the map is keyed by that normalized number.
  locationService.getPhoneNumbersLocation.mockImplementationOnce(async (numbers: string[]) =>
    numbers.map(() => ({ country_code: 'SWE', formats: { e164: '+4612' }, valid: true })),
  );
  const options = await open({ phoneNumber: '12' });
  expect([...options.phones.keys()]).toEqual(['+4612'] satisfies PhoneNumber['number'][]);
});
