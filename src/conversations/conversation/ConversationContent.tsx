/*
 * Picks what fills the conversation screen from the single value screen.view, so a spinner, an
 * error, the empty view and the messages exclude each other. The screen model owns all state: data
 * flows down from it into the scroll view, and scrolling, calls and button presses go back through
 * its callbacks. Each part is an observer of its own, so a change read only in one part redraws
 * that part and not the whole content.
 */
import { observer } from 'mobx-react-lite';
import type { ReactElement } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { IconButton } from '../../ui/buttons/IconButton';
import { icon_graph } from '../../ui/images/icons';
import { ProgressView } from '../../ui/images/ProgressView';
import { ConversationErrorView } from '../../ui/screens/ConversationErrorView';
import { Palette } from '../../ui/tokens/Palette';
import type { ConversationScreenBase } from './ConversationScreenBase';
import { ConversationScrollView } from './ConversationScrollView';
import { NewsBelow } from './NewsBelow';
import { conversationScreenMessages } from './texts';

/**
 * Lists just the members that are used here, for any kind of conversation. A part that needs
 * another member of the screen model has to add its name to this list first.
 */
interface ContentProps extends ScreenProps {
  screen: Pick<
    ConversationScreenBase<AnyConversation>,
    | 'dailyTimelineData'
    | 'goBack'
    | 'initialElementArchiveId'
    | 'isUpToDate'
    | 'list'
    | 'messages'
    | 'newsCount'
    | 'onAtEnd'
    | 'onCallButtonPress'
    | 'onListEndReached'
    | 'onListStartReached'
    | 'onTimeLineWrapperPress'
    | 'showNewest'
    | 'view'
    | 'window'
  >;
}

interface ConversationContentProps extends ContentProps {
  /** Shown when there are no messages. */
  emptyView?: ReactElement;
}

/** The messages of a conversation, or a spinner, an error or the empty view. */
export const ConversationContent = observer(({ emptyView, ...content }: ConversationContentProps) => {
  const { goBack, view } = content.screen;
  return (
    <View style={styles.content}>
      {view === 'loading' && <ProgressView />}
      {view === 'empty' && emptyView}
      {view === 'error' && <ConversationErrorView onButtonPress={goBack} />}
      {view === 'messages' && <Messages {...content} />}
      {view === 'messages' && <NewsBelow screen={content.screen} />}
      {(view === 'error' || view === 'messages') && <TimelineButton {...content} />}
    </View>
  );
});

/**
 * The ref gives the screen model a handle on the list. The list gets screen.window as its
 * conversation, while the messages are passed separately.
 */
const Messages = observer(({ screen, navigation }: ContentProps) => (
  <ConversationScrollView
    ref={screen.list}
    conversation={screen.window}
    messages={screen.messages}
    isUpToDate={screen.isUpToDate}
    initialArchiveId={screen.initialElementArchiveId}
    onAtEnd={screen.onAtEnd}
    onStartReached={screen.onListStartReached}
    onEndReached={screen.onListEndReached}
    onShowCallOptions={screen.onCallButtonPress}
    navigate={navigation.navigate}
  />
));

const TimelineButton = observer(({ screen }: ContentProps) => {
  const { formatMessage } = useIntl();
  // With no timeline data there is no button at all. It floats above the content by absolute
  // positioning and so takes no room from the messages.
  return screen.dailyTimelineData.length ? (
    <IconButton
      rounded
      src={icon_graph}
      onPress={screen.onTimeLineWrapperPress}
      accessibilityLabel={formatMessage(conversationScreenMessages.timeline)}
      style={styles.timeline}
      imageStyle={styles.timelineIcon}
    />
  ) : null;
});

const styles = StyleSheet.create({
  content: { flex: 1, justifyContent: 'center' },
  timeline: {
    position: 'absolute',
    top: 10,
    right: 25,
    width: 48,
    height: 48,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: Palette.MidGrey,
    backgroundColor: Palette.White,
  },
  timelineIcon: { width: 18, height: 18 },
});
