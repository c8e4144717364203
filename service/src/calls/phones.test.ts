/*
 * Tests calls between app devices and simulated phones, on one service that all the tests share.
 * Signed-in devices act through their clients, while `control` acts for the outside phones: it
 * makes them call, dial in or hang up, and tells what they hear. A test usually sets off a call,
 * then waits for an event in the app or for a sound. Where the route depends on a user's call
 * settings, these are saved before the call begins.
 */
import { numberAddress } from '../messaging/addresses.ts';
import { type Device, startService } from '../testing/clients.ts';
import { closeMicrophones, hears, installWebRtc, sounds } from '../testing/sound.ts';
import { answer, call, soundOf } from '../testing/talks.ts';
import { waitFor } from '../testing/waitFor.ts';

installWebRtc();

const app = startService();
const { control } = app.service;
afterEach(closeMicrophones);
afterAll(app.stop);

const stranger = '+46701740691';
const agentsNumber = '+46846500430';
const agentsPhone = '+46701740606';

/**
 * Lays `incoming` over the stored settings, so the parts that aren't passed stay as they were. The
 * merge goes no deeper: an action that is passed replaces the stored one whole and needs all its
 * fields.
 */
async function settings(device: Device, incoming: object) {
  const { User } = device.client;
  const userId = device.jid.split('@')[0]!;
  const before = await User.getUserCallSettingsData(userId);
  await User.setUserCallSettingsData({
    userId,
    data: { ...before, incoming: { ...before.incoming, ...incoming } },
  });
}

test('a phone answers, speaks and listens', async () => {
  const agent = await app.signIn('agent');
  const sound = soundOf(agent);
  const calling = await call(agent, numberAddress(stranger));
  await hears(await sound, ({ loudness }) => loudness > 1000);
  // The other direction, from the app to the phone. `phoneHears` tells only what is heard at this
  // moment, so it is asked until the sound has arrived.
  await waitFor(() => sounds(400)(control.phoneHears({ number: stranger })));
  expect(control.phoneHears({ number: stranger }).caller).toBe('+46846500400');
  expect(await agent.client.Call.getCallsList(calling.sid)).toMatchObject([
    { participant_type: 'phonenumber', participant_id: stranger, collect_feedback: 'yes' },
  ]);
  control.phoneHangsUp({ number: stranger });
  await agent.next('jingle:terminated');
  const [recent] = await agent.chat.getRecentCalls();
  expect(recent).toMatchObject({ to: { bare: numberAddress(stranger) }, data: { to_number: stranger } });
});

test('a call can be moved to the user’s desk phone', async () => {
  const agent = await app.signIn('agent');
  const { Call } = agent.client;
  const calling = await call(agent, numberAddress(stranger));
  // The transfer has to wait for the stranger, who picks up after a second. The same event comes
  // again when the desk phone has taken over, and its `call_id` is the one used from there on.
  await agent.next('kv:call:call-answered');
  await Call.transfer(calling.sid, 'sip:agent-desk@sip.kalvora.example');
  const { call_id } = await agent.next('kv:call:call-answered');
  expect(await Call.getCallsList(call_id)).toMatchObject([
    { participant_id: stranger, call_state: 'active' },
  ]);
  await Call.disconnect(call_id);
});

test('a busy phone ends the call at once', async () => {
  const agent = await app.signIn('agent');
  // This number must already be known as busy, because a phone without a habit answers.
  await call(agent, numberAddress('+46701740697'));
  await agent.next('jingle:terminated');
});

test('a call from a phone rings in the app', async () => {
  const agent = await app.signIn('agent');
  const sound = soundOf(agent);
  control.phoneCalls({ from: stranger, to: agentsNumber });
  const session = await answer(agent);
  expect(session.peerID).toBe(numberAddress(stranger));
  await hears(await sound, ({ loudness }) => loudness > 1000);
  session.end('success');
});

test('a customer who calls is named, also by a number that is written as it is dialled in the country', async () => {
  const agent = await app.signIn('agent');
  const { Csg } = agent.client;
  const { profile, address, ...details } = await Csg.getParticipantDetails('c-sandell');
  // Stored with a leading 0 and spaces, while the call below comes from +46701740692. Both are the
  // same number once the 0 is replaced by Sweden's +46.
  const phones = [{ number: '070 174 06 92', label: '', verified: false }];
  await Csg.saveParticipantDetails({ ...details, address: address!, profile: { ...profile!, phones } });
  control.phoneCalls({ from: '+46701740692', to: agentsNumber });
  const session = await answer(agent);
  expect(session.cid).toContain('Birgitta Sandell');
  session.end('success');
});

test('a user records a greeting, which callers hear before they leave a message', async () => {
  const agent = await app.signIn('agent');
  const { VoiceApp, Call } = agent.client;
  const { record_path } = await VoiceApp.getUserGreetingVoicemail();
  await Call.makeCallBackCall(agent.jid, record_path);
  // The 700 given here is the sound that the admin must hear at the end, which shows that this
  // very recording is played as the greeting.
  const session = await answer(agent, 700);
  // After the instructions, the tone and a little more.
  await new Promise((resolve) => setTimeout(resolve, 2_500));
  session.end('success');

  await settings(agent, {
    first_action: { action: 'forward', to: 'voicemail', id: '', ring_time: '3', show: 'caller' },
    standard_action: { action: 'ring', ring_time: '3', to: 'internet_internet' },
  });
  const admin = await app.signIn('admin');
  const sound = soundOf(admin);
  // A call from the app tries the user's own app before the first action. With no device online
  // that attempt can't ring, which leaves the voicemail.
  await agent.client.XMPP.disconnect();
  await call(admin, agent.jid);
  await hears(await sound, sounds(700));
});

/**
 * With `internet_internet` instead of `all_internet`, a call from outside skips the attempt in the
 * app, so the first action is what is tested.
 */
const outside = { standard_action: { action: 'ring', ring_time: '3', to: 'internet_internet' } };
const first = (action: string, to: string, id = '') => ({
  ...outside,
  first_action: { action, to, id, ring_time: '3', show: 'caller' },
});

describe('calls from outside follow the user’s settings', () => {
  test('to a colleague, without ringing in the user’s own app', async () => {
    const [agent, amara] = await Promise.all([app.signIn('agent'), app.signIn('amara')]);
    await settings(agent, first('forward', 'user', 'amara'));
    control.phoneCalls({ from: stranger, to: agentsNumber });
    (await amara.next('jingle:incoming')).end('success');
    // Amara has been rung by now, so an attempt in the agent's app, which would have come earlier,
    // would show here.
    expect(agent.untaken()).not.toContain('jingle:incoming');
  });

  test.each([
    ['to an answering program', first('forward', 'voiceapp', 'opening-hours'), 392],
    ['to the user’s own phone', first('ring', 'phone', 'agent-mobile'), 440],
  ])('%s', async (_where, incoming, pitch) => {
    // A user's own phones are left out of the route until they have a habit, so without this line
    // the case of the own phone would have nothing to ring.
    control.phoneIsSet({ number: agentsPhone, habit: 'answers' });
    const agent = await app.signIn('agent');
    await settings(agent, incoming);
    control.phoneCalls({ from: stranger, to: agentsNumber });
    await waitFor(() => sounds(pitch)(control.phoneHears({ number: stranger })));
    control.phoneHangsUp({ number: stranger });
  });

  // `reason` is both the title of the case and a part of the expected error. The settings are
  // refused when they are saved, so no call is needed. In the last case a ringing time of 90 lies
  // outside the range of 3 to 30.
  test.each([
    ['forwarded to “saga”', first('forward', 'user', 'saga')],
    ['forwarded to “12”', first('forward', 'phnum', '12')],
    ['3 to 30 seconds', { first_action: { ...first('ring', 'myphones').first_action, ring_time: '90' } }],
  ])('fallback: they ring in the app when the target is impossible: %s', async (reason, incoming) => {
    await expect(settings(await app.signIn('agent'), incoming)).rejects.toThrow(reason);
  });
});

test.each<[string, (agent: Device) => Promise<void>]>([
  ['callback', ({ client }) => client.Call.makeCallBackCall(agentsPhone, stranger)],
  [
    'call-thru',
    async ({ client }) => {
      // This mode only prepares the call; it begins when the user's phone dials in. With a
      // callback, the request alone is enough.
      await client.Call.makeCallThruCall(agentsPhone, stranger);
      control.phoneDialsIn({ from: agentsPhone });
    },
  ],
])('the user’s own phone is connected to a number: %s', async (call_mode, begin) => {
  const agent = await app.signIn('agent');
  await begin(agent);
  const { call_id } = await agent.next('kv:call:call-answered');
  const { Call } = agent.client;
  expect(await Call.getCallsList()).toMatchObject([{ call_mode, participant_id: stranger }]);
  await Call.disconnect(call_id);
  expect((await agent.next('kv:carbon:sent')).mtype).toBe('message');
  // Differs from `agentsPhone` only in its last digit, 5 instead of 6.
  await expect(Call.makeCallBackCall('+46701740605', stranger)).rejects.toThrow(
    'not a verified phone of yours',
  );
});
