import { when } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { restartApp, signIn, startApp } from '../../testing/app';
import { LabelsScreenModel } from './LabelsScreenModel';

async function openInbox() {
  const stores = await startApp();
  await signIn('agent@example.com');
  const { csgConversationsStore } = stores;
  await when(() => csgConversationsStore.conversationsRefreshState === 'LOADED');
  return stores;
}

test('a label that is gone hides none of the others, and a second tap doesn’t put one on twice', async () => {
  const { csgConversationsStore, labelStore, navigationStore } = await openInbox();
  const conversation = csgConversationsStore.getConversationById('case-4')!;
  const names = () => conversation.selectedLabelTypes.map(({ name }) => name);
  await when(() => names().length === 2);
  conversation.setLabels(['gone']);
  await labelStore.getLabelTypes('', true);
  expect(names()).toEqual(['Delivery', 'Order 20418']);

  navigationStore.dispatch(navigateAction('Labels', { csgConversation: conversation }));
  const screen = new LabelsScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  await Promise.all([screen.toggle('label-urgent'), screen.toggle('label-urgent')]);
  expect(names()).toEqual(['Delivery', 'Order 20418', 'Urgent']);
  await screen.toggle('label-urgent');
  expect(names()).toEqual(['Delivery', 'Order 20418']);
});

test('the next user sees the labels, too', async () => {
  const { labelStore, userStore } = await openInbox();
  const { LabelService } = await getCoreClient();
  const [{ id }] = (await LabelService.getLabelsByLabelTypeId('label-urgent')) as [{ id: string }];
  await when(() => labelStore.getTypeOfLabel(id)?.name === 'Urgent');
  await userStore.logout();
  await signIn('admin@example.com');
  await when(() => labelStore.getTypeOfLabel(id)?.name === 'Urgent');
});

test('a label that gets another name has it everywhere', async () => {
  const { csgConversationsStore, labelStore } = await openInbox();
  const conversation = csgConversationsStore.getConversationById('case-4')!;
  await when(() => conversation.selectedLabelTypes.length === 2);
  const { LabelService } = await getCoreClient();
  const { getLabelTypes } = LabelService;
  jest.spyOn(LabelService, 'getLabelTypes').mockImplementation(async (query) => {
    const types = await getLabelTypes(query);
    return types.map((type) => ({ ...type, name: { default: `${type.name.default}!` } }));
  });
  await labelStore.getLabelTypes('', true);
  expect(conversation.selectedLabelTypes.map(({ name }) => name)).toEqual(['Delivery!', 'Order 20418!']);
});

test('a message that was saved still shows its labels after a restart', async () => {
  const { csgConversationsStore } = await openInbox();
  const message = () => csgConversationsStore.getConversationById('case-4')!.getMessageById('case-4-1')!;
  await when(() => message().selectedLabelTypes.length === 1);
  const restarted = (await restartApp()).csgConversationsStore;
  const saved = restarted.getConversationById('case-4')!.getMessageById('case-4-1')!;
  await when(() => saved.selectedLabelTypes.length === 1);
});
