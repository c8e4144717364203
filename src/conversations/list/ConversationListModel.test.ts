import { reaction, when } from 'mobx';
import { signIn, startApp } from '../../testing/app';
import { ConversationListModel } from './ConversationListModel';

async function openList(isGroup: boolean) {
  const { conversationsStore } = await startApp();
  await signIn('agent@example.com');
  await when(() => conversationsStore.conversationsRefreshState === 'LOADED');
  const load = jest.spyOn(conversationsStore, 'getConversations');
  const list = new ConversationListModel(isGroup);
  list.show();
  const isComplete = () =>
    conversationsStore.renderedConversations.length === conversationsStore.conversationsAmount;
  return { conversationsStore, load, list, isComplete };
}

test('each time the user comes to the end one more page is loaded, until all are there', async () => {
  const { conversationsStore, load, list, isComplete } = await openList(false);
  expect(load).not.toHaveBeenCalled();
  const { length } = list.conversations;
  list.onListEndReached();
  list.onListEndReached();
  await when(() => list.conversations.length > length && conversationsStore.state === 'LOADED');
  expect(load).toHaveBeenCalledTimes(1);
  while (!isComplete()) {
    const former = list.conversations.length;
    list.onListEndReached();
    await when(() => list.conversations.length > former);
  }
  const pages = load.mock.calls.length;
  list.onListEndReached();
  expect(load).toHaveBeenCalledTimes(pages);
});

test('pages without a group are passed over, but not a failure', async () => {
  const { conversationsStore, load, list, isComplete } = await openList(true);
  load.mockImplementationOnce(async () => {
    conversationsStore.state = 'ERROR';
  });
  list.onListEndReached();
  expect(load).toHaveBeenCalledTimes(1);

  list.onListEndReached();
  // As the view does while its rows don't fill it.
  const stop = reaction(() => list.conversations.length, list.onListEndReached);
  await when(isComplete);
  stop();
  expect(list.conversations.every(({ isGroup }) => isGroup)).toBe(true);
});
