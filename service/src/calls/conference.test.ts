/*
 * Runs group calls from end to end: signed-in devices place, answer and end calls against a
 * started service, and the sound they receive is measured. The first three tests share one
 * service, and each creates its own room, so their conferences stay apart. The last one starts a
 * second service with a shorter patience. Many steps wait for an event on one device before the
 * next action, since the calls change while the test runs.
 */
import { conferenceAddress } from '../messaging/addresses.ts';
import { type Device, startService } from '../testing/clients.ts';
import { closeMicrophones, hears, installWebRtc, sounds } from '../testing/sound.ts';
import { answer, call, soundOf } from '../testing/talks.ts';

installWebRtc();

const app = startService();
afterAll(async () => {
  await app.stop();
  closeMicrophones();
});

const phone = '+46701740691';

test('each member of a conference hears the others, except muted ones', async () => {
  const [admin, agent, amara] = (await Promise.all(['admin', 'agent', 'amara'].map(app.signIn))) as [
    Device,
    Device,
    Device,
  ];
  const { from: room } = await admin.chat.createRoom(
    '',
    [agent, amara].map(({ jid }) => ({ jid, affiliation: 'member' })),
  );
  const { Call } = admin.client;
  const group = { userid: 'admin', conversationid: room.local };
  const participant = { participant_type: 'user jid' as const, participantid: agent.jid };
  const { sip_token } = await Call.startGroupCall({ ...group, participant: [participant] });
  // The token differs from the address only in the case of "CR", and may be just a part of it,
  // since `toMatch` with a string looks for a substring.
  expect(conferenceAddress(room.local)).toMatch(sip_token.replace('CR', 'cr'));

  const [heardByAdmin, heardByAgent] = [soundOf(admin), soundOf(agent)];
  await call(admin, conferenceAddress(room.local), 400);
  const invited = await answer(agent, 800);
  expect(invited.peerID).toBe(`team.${room.bare}`);
  // Each one's own tone is left out of the mix: the admin sends 400 and must hear 800, the agent
  // the reverse.
  await hears(await heardByAdmin, sounds(800));
  await hears(await heardByAgent, sounds(400));

  const agentsPlace = { sipToken: sip_token, conversationId: room.local, confParticipantId: agent.jid };
  // The same request fails for a plain member and succeeds for the admin, who created the room.
  await expect(amara.client.Call.muteGroupCallParticipant(agentsPlace)).rejects.toThrow();
  await Call.muteGroupCallParticipant(agentsPlace);
  expect(await agent.next('kv:call:participant-muted')).toMatchObject({ participantId: agent.jid });
  // The agent is the only other speaker, so muting them leaves the admin with near silence.
  await hears(await heardByAdmin, ({ loudness }) => loudness < 100);
  expect((await Call.getGroupCallInfo(room.local)).participants).toMatchObject([
    { conf_participant_id: admin.jid, admin_mute: 'no' },
    { conf_participant_id: agent.jid, admin_mute: 'yes' },
  ]);

  const { pin } = await Call.getGroupCallJoinInstructions(sip_token);
  app.service.control.phoneJoinsConference({ from: phone, pin });
  // The agent is still muted here, so this sound can only come from the phone.
  await hears(await heardByAdmin, ({ loudness }) => loudness > 500);
  invited.end('success');
  expect(await admin.next('kv:call:participant-left')).toMatchObject({ participantId: agent.jid });
  app.service.control.phoneHangsUp({ number: phone });
  // A phone is known to the others by its number, not by an address.
  expect(await admin.next('kv:call:participant-left')).toMatchObject({ participantId: phone });
});

test('a conference ends with its last speaker, and a member who changes devices stays in it', async () => {
  // The agent signs in twice, which gives two devices with the same address.
  const [admin, agent, tablet, amara, lind] = (await Promise.all(
    ['admin', 'agent', 'agent', 'amara', 'anna-lind'].map(app.signIn),
  )) as [Device, Device, Device, Device, Device];
  const { from: room } = await admin.chat.createRoom(
    '',
    [agent, amara, lind].map(({ jid }) => ({ jid, affiliation: 'member' })),
  );
  const { Call } = admin.client;
  const participant = [agent, amara, lind].map(({ jid }) => ({
    participant_type: 'user jid' as const,
    participantid: jid,
  }));
  const members = async () => {
    const { participants } = await Call.getGroupCallInfo(room.local);
    return participants?.map(({ admin_mute, conf_participant_id }) => [conf_participant_id, admin_mute]);
  };

  const own = await call(admin, conferenceAddress(room.local), 400, 'own');
  const { sip_token } = await Call.startGroupCall({
    userid: 'admin',
    conversationid: room.local,
    participant,
  });
  await answer(agent);
  // One declines, the other puts the call on hold and forgets it.
  await amara.client.Call.redirect((await amara.next('jingle:incoming')).sid, 'voicemail');
  // Holding a ringing call makes her a member without a device. She counts in the list, but not as
  // somebody who is talking.
  await lind.client.Call.hold((await lind.next('jingle:incoming')).sid);
  // Joining takes a while, so this polls until the admin, the agent and the one on hold are in.
  // The one who declined never counts.
  while ((await members())?.length !== 3) {
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
  // Muted before the change of devices, to show that the new place takes over the mute of the
  // former one.
  await Call.muteGroupCallParticipant({
    sipToken: sip_token,
    conversationId: room.local,
    confParticipantId: agent.jid,
  });

  await call(tablet, conferenceAddress(room.local), 800, 'tablet');
  await agent.next('kv:call:call-disconnected');
  // The new place is added before the old call ends, so the agent is never gone for the others.
  expect(admin.untaken()).not.toContain('kv:call:participant-left');
  // The list is in the order of joining: the agent's new place was added last, hence the move to
  // the end.
  expect(await members()).toEqual([
    [admin.jid, 'no'],
    [lind.jid, 'no'],
    [agent.jid, 'yes'],
  ]);

  await tablet.client.Call.disconnect('tablet');
  own.end('success');
  // Nobody has hung up for her. Once the last talking member leaves, the service ends the calls of
  // those on hold.
  await lind.next('kv:call:call-disconnected');
  expect(await members()).toEqual([]);
});

test('the group has a missed call when nobody has joined the caller', async () => {
  const [admin, agent] = (await Promise.all(['admin', 'agent'].map(app.signIn))) as [Device, Device];
  const { from: room } = await admin.chat.createRoom('', [{ jid: agent.jid, affiliation: 'member' }]);
  const logOf = async (...devices: Device[]) => {
    for (const device of devices) {
      await call(device, conferenceAddress(room.local), 400, `${room.local} ${device.jid}`);
      // The event also goes to the member who joins. Waiting for it makes sure that the place is
      // taken before anybody hangs up.
      await device.next('kv:call:participant-joined');
    }
    for (const { client, jid } of devices) {
      await client.Call.disconnect(`${room.local} ${jid}`);
    }
    return (await agent.next('kv:groupchat:message')).data?.log_type;
  };
  // The elements are awaited one after the other, so the first conference has ended before the
  // second starts. Alone, the admin leaves a missed call; the agent's joining makes it an answered
  // one.
  expect([await logOf(admin), await logOf(admin, agent)]).toEqual(['MISSED', 'OUTGOING']);
});

test('the members stop ringing when the caller doesn’t join', async () => {
  const impatient = startService({ callPatienceSeconds: 0.1 });
  const [admin, agent] = (await Promise.all(['admin', 'agent'].map(impatient.signIn))) as [Device, Device];
  const { from: room } = await admin.chat.createRoom('', [{ jid: agent.jid, affiliation: 'member' }]);
  const participant = [{ participant_type: 'user jid' as const, participantid: agent.jid }];
  // The admin only starts the call and never calls in, so the ringing has to end by itself.
  await admin.client.Call.startGroupCall({ userid: 'admin', conversationid: room.local, participant });
  const { sid } = await agent.next('jingle:incoming');
  expect(await agent.next('jingle:terminated')).toMatchObject({ sid });
  await impatient.stop();
});
