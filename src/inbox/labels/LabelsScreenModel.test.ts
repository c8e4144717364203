/*
 * Runs the label code through the started app, from sign-in to the stores and the service, and
 * checks which label names a conversation or message ends up with. Much of the loading happens in
 * the background, so the tests wait with `when` on observable state before they compare.
 */
import { when } from 'mobx';
import { getCoreClient } from '../../app/session/coreClient';
import { navigateAction } from '../../shell/navigation/navigationActions';
import { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { cutLinks, restartApp, signIn, signInElsewhere, startApp } from '../../testing/app';
import { LabelsScreenModel } from './LabelsScreenModel';

async function openInbox() {
  const stores = await startApp();
  await signIn('agent@example.com');
  const { csgConversationsStore } = stores;
  // The tests look up conversations by id right afterwards and rely on finding them.
  await when(() => csgConversationsStore.conversationsRefreshState === 'LOADED');
  return stores;
}

test('a deleted label doesn’t hide the others, and a second tap doesn’t add a duplicate', async () => {
  const { csgConversationsStore, labelStore, navigationStore } = await openInbox();
  const conversation = csgConversationsStore.getConversationById('case-4')!;
  // A function, so that each call, also those inside `when`, reads the current names.
  const names = () => conversation.selectedLabelTypes.map(({ name }) => name);
  await when(() => names().length === 2);
  // An id for which no label type is expected: the two known names must remain, with nothing added
  // for it.
  conversation.setLabels(['gone']);
  await labelStore.getLabelTypes('', true);
  expect(names()).toEqual(['Delivery', 'Order 20418']);

  // The route carries no message, so the model's target is the conversation itself.
  navigationStore.dispatch(navigateAction('Labels', { csgConversation: conversation }));
  const screen = new LabelsScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  // Both calls start before either ends. The first marks the type as busy before it first waits,
  // so the second returns at once and one 'Urgent' is added.
  await Promise.all([screen.toggle('label-urgent'), screen.toggle('label-urgent')]);
  expect(names()).toEqual(['Delivery', 'Order 20418', 'Urgent']);
  // The mark is gone once the first call has finished, so this tap counts and removes the label.
  await screen.toggle('label-urgent');
  expect(names()).toEqual(['Delivery', 'Order 20418']);
});

test('after a sign-out the next user sees the labels, too', async () => {
  const { labelStore, userStore } = await openInbox();
  const { LabelService } = await getCoreClient();
  // The id of one use of the label type, not of the type, as `getTypeOfLabel` expects.
  const [{ id }] = (await LabelService.getLabelsByLabelTypeId('label-urgent')) as [{ id: string }];
  // The first call returns undefined and queues the load; the wait goes on until the type is in
  // the store.
  await when(() => labelStore.getTypeOfLabel(id)?.name === 'Urgent');
  await userStore.logout();
  await signIn('admin@example.com');
  // This would wait in vain if the store still counted the id as sought after losing its type,
  // because it asks for each sought id only once.
  await when(() => labelStore.getTypeOfLabel(id)?.name === 'Urgent');
});

test('a renamed label has its new name everywhere', async () => {
  const { csgConversationsStore, labelStore } = await openInbox();
  const conversation = csgConversationsStore.getConversationById('case-4')!;
  await when(() => conversation.selectedLabelTypes.length === 2);
  const { LabelService } = await getCoreClient();
  // Taken before the spy replaces it; otherwise the mock would call itself.
  const { getLabelTypes } = LabelService;
  jest.spyOn(LabelService, 'getLabelTypes').mockImplementation(async (query) => {
    const types = await getLabelTypes(query);
    // Copies the records instead of changing them, so that the mark is added once per answer:
    // 'Delivery' becomes 'Delivery!'.
    return types.map((type) => ({ ...type, name: { default: `${type.name.default}!` } }));
  });
  await labelStore.getLabelTypes('', true);
  // Only label types were loaded again, not labels. The new names show because labels refer to the
  // same objects, which are updated in place.
  expect(conversation.selectedLabelTypes.map(({ name }) => name)).toEqual(['Delivery!', 'Order 20418!']);
});

test('changes that an admin makes to the labels are loaded with the next connection', async () => {
  const { csgConversationsStore, labelStore, userStore } = await openInbox();
  const conversation = csgConversationsStore.getConversationById('case-4')!;
  const names = () => conversation.selectedLabelTypes.map(({ name }) => name);
  await when(() => names().length === 2);
  // This service belongs to the admin's session, so the user's own stores don't learn of the
  // changes made through it.
  const { LabelService } = await signInElsewhere('admin@example.com');
  const record = (name: string, isVisible: boolean) => ({
    name: { default: name },
    visibility: { default: isVisible },
    color: '#fd6fd4',
    owner_id: userStore.accountId!,
    owner_type: 'account' as const,
    category: 'general',
  });
  const deleted = await LabelService.createLabelType(record('Deleted', true));
  const hidden = await LabelService.createLabelType(record('Hidden', true));
  // Makes both new types known to the store, without which their later absence would prove
  // nothing.
  await labelStore.getLabelTypes('', true);
  const offered = () => labelStore.labelTypesArray.map(({ name }) => name);
  expect(offered()).toEqual(expect.arrayContaining(['Deleted', 'Hidden']));

  await LabelService.deleteLabelType(deleted.id);
  await LabelService.updateLabelType(hidden.id, record('Hidden', false));
  await LabelService.updateLabelType('label-delivery', record('Shipping', true));
  // No load is called for after this; the store has to catch up by itself once it is connected
  // again.
  cutLinks();
  // Neither type is in the new list of visible ones, so each is loaded by itself. The deleted one
  // isn't found and is dropped; the other comes back hidden and is dropped because no label uses
  // it.
  await when(() => !labelStore.labelTypes.has(deleted.id) && !labelStore.labelTypes.has(hidden.id));
  expect(names()).toEqual(['Shipping', 'Order 20418']);
});

test('a saved message still shows its labels after a restart', async () => {
  const { csgConversationsStore } = await openInbox();
  const message = () => csgConversationsStore.getConversationById('case-4')!.getMessageById('case-4-1')!;
  await when(() => message().selectedLabelTypes.length === 1);
  const restarted = (await restartApp()).csgConversationsStore;
  // Read without waiting, so the conversation and its message have to be there right after the
  // restart; only the label's type may come later.
  const saved = restarted.getConversationById('case-4')!.getMessageById('case-4-1')!;
  await when(() => saved.selectedLabelTypes.length === 1);
});

test('a message is labelled in its own conversation, and wherever else it is held', async () => {
  const { csgConversationsStore } = await openInbox();
  const [open, earlier] = csgConversationsStore.renderedMyConversations;
  const load = async () =>
    (await csgConversationsStore.getConversationMessages({ conversation: earlier! })).messages[0]!;
  // The same message loaded twice. Only `held` is put into the open conversation below.
  const [held, found] = [await load(), await load()];
  open!.appendMessages([held]);
  const areLabelled = () => [held, found].map((message) => message.isLabelTypeSelected('label-delivery'));
  // Labelled through `found`, yet `held` must show the label too, and lose it again when it is
  // removed the same way.
  await found.addLabel(open!, 'label-delivery');
  expect(areLabelled()).toEqual([true, true]);
  await found.removeLabel(open!, 'label-delivery');
  expect(areLabelled()).toEqual([false, false]);
});
