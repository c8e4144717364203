import { userAddress } from '../../../service/src/messaging/addresses';
import { setNetwork } from '../../platform/device/__mocks__/network';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { finish, getService, holdTime, pass, signIn, startApp } from '../../testing/app';
import { AssignToScreenModel } from './AssignToScreenModel';

/** Somebody chooses to whom a waiting customer goes. */
async function choose() {
  holdTime();
  const { csgConversationsStore, navigationStore, peopleStore } = await finish(startApp());
  await finish(signIn('agent@example.com'));
  await pass(5000);
  const { conversation: id } = getService().control.customerWrites({ text: 'Hello?', csg: 'orders' });
  await pass(1000);
  const csgConversation = csgConversationsStore.getConversationById(id)!;
  navigationStore.dispatch(navigateAction('CSGAssignTo', { csgConversation }));
  const choice = new AssignToScreenModel(
    new ScreenNavigation(navigationStore.getActiveRoute()) as ScreenNavigation<'csgConversation'>,
  );
  const tap = (name: string) => choice.onPersonPress(peopleStore.getPersonByJid(userAddress(name)));
  return { id, navigationStore, tap };
}

test('whoever is tapped first gets the offer, and nobody else who is tapped before the answer', async () => {
  const { id, navigationStore, tap } = await choose();
  setNetwork('none');
  await pass(1000);
  for (const name of ['hanna', 'hanna', 'anna', 'agent']) {
    tap(name);
    await pass(1000);
  }
  setNetwork('wifi');
  await pass(5000);
  const offers = `SELECT id FROM archive WHERE conversation_id = ? AND action LIKE '%"resuggest"%'`;
  expect(getService().site.db.all(offers, id)).toHaveLength(1);
  expect(navigationStore.activeRouteName).not.toBe('CSGAssignTo');
});

test('a call that comes before the answer keeps its screen', async () => {
  const { navigationStore, tap } = await choose();
  const offered = tap('hanna');
  navigationStore.dispatch(navigateAction('Call', { callId: 'ringing' }));
  await finish(offered);
  expect(navigationStore.activeRouteName).toBe('Call');
});
