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

test('each member of a conference hears the others, and nobody who is muted', async () => {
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
  expect(conferenceAddress(room.local)).toMatch(sip_token.replace('CR', 'cr'));

  const [heardByAdmin, heardByAgent] = [soundOf(admin), soundOf(agent)];
  await call(admin, conferenceAddress(room.local), 400);
  const invited = await answer(agent, 800);
  expect(invited.peerID).toBe(`team.${room.bare}`);
  await hears(await heardByAdmin, sounds(800));
  await hears(await heardByAgent, sounds(400));

  const agentsPlace = { sipToken: sip_token, conversationId: room.local, confParticipantId: agent.jid };
  await expect(amara.client.Call.muteGroupCallParticipant(agentsPlace)).rejects.toThrow();
  await Call.muteGroupCallParticipant(agentsPlace);
  expect(await agent.next('kv:call:participant-muted')).toMatchObject({ participantId: agent.jid });
  await hears(await heardByAdmin, ({ loudness }) => loudness < 100);
  expect((await Call.getGroupCallInfo(room.local)).participants).toMatchObject([
    { conf_participant_id: admin.jid, admin_mute: 'no' },
    { conf_participant_id: agent.jid, admin_mute: 'yes' },
  ]);

  const { pin } = await Call.getGroupCallJoinInstructions(sip_token);
  app.service.control.phoneJoinsConference({ from: phone, pin });
  await hears(await heardByAdmin, ({ loudness }) => loudness > 500);
  invited.end('success');
  expect(await admin.next('kv:call:participant-left')).toMatchObject({ participantId: agent.jid });
  app.service.control.phoneHangsUp({ number: phone });
  expect(await admin.next('kv:call:participant-left')).toMatchObject({ participantId: phone });
});
