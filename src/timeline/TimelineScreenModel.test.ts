/*
 * Runs the screen model against a started app with a signed-in user, first with a failing request
 * and then with a working one, and follows a long press on a day into the conversation.
 */
import { when } from 'mobx';
import { getCoreClient } from '../app/session/coreClient';
import { navigateAction } from '../shell/navigation/navigationActions';
import { ScreenNavigation } from '../shell/navigation/ScreenNavigation';
import { signIn, startApp } from '../testing/app';
import { TimelineScreenModel } from './TimelineScreenModel';

test('a day opens the conversation at its first message, and a timeline that fails to load leaves no spinner', async () => {
  const { conversationsStore, globalSearchStore, navigationStore } = await startApp();
  await signIn('admin@example.com');
  await when(() => conversationsStore.initiallyLoaded);
  const conversation = conversationsStore.getConversationById('launch')!;
  navigationStore.dispatch(navigateAction('Timeline', { conversation }));
  const timeline = new TimelineScreenModel(new ScreenNavigation(navigationStore.getActiveRoute()));
  const { Conversations } = await getCoreClient();
  // Only the first of the three requests fails, which is enough to leave all timelines out.
  jest.spyOn(Conversations, 'getConversationSegments').mockRejectedValueOnce(new Error('No answer'));
  // `show` returns a function, which is called at once here; the load that was started must still
  // clear the flag.
  timeline.show()();
  await when(() => !timeline.loadingData);
  expect(timeline.currentTimelineData).toBeUndefined();

  // The rejection is used up, so this load succeeds. `loadingData` is already false, hence the
  // wait for the data itself.
  timeline.show();
  await when(() => !!timeline.currentTimelineData);
  const [day] = timeline.currentTimelineData!.conversationSegments;
  // A day has no finer period, so this opens its messages.
  timeline.handleLongPressOnConversationSegment(day!);
  const archiveId = day!.firstMessageInSegmentArchiveId;
  expect(globalSearchStore.searchedMessageSelectedByUserMessage).toMatchObject({
    archiveId,
    convId: 'launch',
  });
  expect(navigationStore.getActiveRoute()).toMatchObject({
    routeName: 'Conversation',
    params: { conversation, messageParams: { archiveId } },
  });
});
