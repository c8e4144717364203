/*
 * Draws a subtopic or an internal note: a header with options, the messages, and an input below
 * them. The model made from the navigation supplies both state and actions, and the components
 * here only choose what to show. The work is split over three observers, so a change of the
 * loading state redraws the content and new rows redraw the message list, without the header and
 * input having to follow.
 */
import { observer } from 'mobx-react-lite';
import type { ReactElement } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { useScreenModel } from '../../app/ScreenModel';
import { ScreenHeader } from '../../shell/navigation/ScreenHeader';
import type { ScreenProps } from '../../shell/navigation/ScreenNavigation';
import { IconButton } from '../../ui/buttons/IconButton';
import { HeaderButton } from '../../ui/headers/HeaderButton';
import { ScreenTitle } from '../../ui/headers/ScreenTitle';
import { icon_elipses } from '../../ui/images/icons';
import { ListPlaceholder } from '../../ui/rows/ListPlaceholder';
import { ConversationErrorView } from '../../ui/screens/ConversationErrorView';
import { KeyboardSpacer } from '../../ui/screens/KeyboardSpacer';
import { Palette } from '../../ui/tokens/Palette';
import { MessageList } from '../conversation/MessageList';
import { NewsBelow } from '../conversation/NewsBelow';
import { SubConversationInput } from './SubConversationInput';
import { SubConversationMessageItem } from './SubConversationMessageItem';
import { SubConversationModel } from './SubConversationModel';
import { subConversationMessages } from './texts';

export const SubConversationScreen = observer(({ navigation }: ScreenProps<'subConversation'>) => {
  const thread = useScreenModel(() => new SubConversationModel(navigation));
  const { formatMessage } = useIntl();
  const { isInternalNote, isUserParticipant } = thread.conversation;
  const { headerNote, headerThread, replyThread, typeNotePlaceholder } = subConversationMessages;
  // Whether it is a note decides the title here and the input's placeholder below. The title also
  // serves as the heading above the messages and as the accessibility label of the options button.
  const title = formatMessage(isInternalNote ? headerNote : headerThread);

  // The options button appears only for a participant. The input stays in place whether the
  // content is loading, failed or ready, and it takes the focus on opening unless the route
  // carries messageParams.
  return (
    <>
      <ScreenHeader
        left={<HeaderButton onPress={thread.goBack} />}
        right={
          isUserParticipant && (
            <IconButton
              src={icon_elipses}
              imageStyle={styles.options}
              onPress={thread.showOptions}
              accessibilityLabel={title}
            />
          )
        }
      />
      <Content thread={thread} title={title} />
      <SubConversationInput
        input={thread.input}
        placeholderText={formatMessage(isInternalNote ? typeNotePlaceholder : replyThread)}
        submitButtonText={formatMessage(subConversationMessages.sendButtonText)}
        cancelButtonText={formatMessage(subConversationMessages.cancelButtonText)}
        autoFocus={!navigation.params.messageParams}
        onSubmit={thread.onSubmit}
        onCancel={thread.onCancel}
      />
      <KeyboardSpacer movesAlong={false} />
    </>
  );
});

/**
 * Picks one of three contents from the model's view: a placeholder, an error whose button goes
 * back, or the messages. The first two put the heading above themselves, while the message list
 * takes it as its own header.
 */
const Content = observer(({ thread, title }: { thread: SubConversationModel; title: string }) => {
  const heading = <ScreenTitle title={title} />;
  if (thread.view === 'loading') {
    return (
      <View style={styles.content}>
        {heading}
        <ListPlaceholder />
      </View>
    );
  }
  return thread.view === 'error' ? (
    <View style={styles.content}>
      {heading}
      <ConversationErrorView onButtonPress={thread.goBack} />
    </View>
  ) : (
    <View style={styles.content}>
      <Messages thread={thread} heading={heading} />
      <NewsBelow screen={thread} />
    </View>
  );
});

const Messages = observer(({ thread, heading }: { thread: SubConversationModel; heading: ReactElement }) => {
  // An item counts as the first message when its id equals that of the conversation's
  // firstMessage; while there is none, the comparison is with undefined and no message with an id
  // matches. The list's start is its newest end, so reaching the newest message calls
  // onListStartReached and reaching the oldest calls onListEndReached.
  const { conversation, isUpToDate, rows } = thread;
  return (
    <MessageList
      ref={thread.list}
      rows={rows}
      renderRow={({ item: { date, message, person } }) => (
        <SubConversationMessageItem
          conversation={thread.conversation}
          message={message}
          person={person}
          date={date}
          isFirstMessage={message.messageId === conversation.firstMessage?.messageId}
        />
      )}
      header={heading}
      isUpToDate={isUpToDate}
      initialArchiveId={thread.initialElementArchiveId}
      onAtEnd={thread.onAtEnd}
      onNewestReached={thread.onListStartReached}
      onOldestReached={thread.onListEndReached}
    />
  );
});

/**
 * The content's flex lets it fill the height that the header and input leave over.
 */
const styles = StyleSheet.create({
  options: { width: 24, height: 24, tintColor: Palette.DarkBlue },
  content: { flex: 1 },
});
