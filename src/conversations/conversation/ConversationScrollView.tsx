import { observer } from 'mobx-react-lite';
import { type ComponentProps, useCallback } from 'react';
import { StyleSheet, View } from 'react-native';
import { getDisplayDay } from '../../app/dates/dateHelpers';
import { useScreenModel } from '../../app/ScreenModel';
import type { Message } from '../../messaging/messages/Message';
import { DateText } from '../../ui/text/DateText';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import type { MessageBoxProps } from './MessageBox';
import { MessageItem } from './MessageItem';
import { MessageList } from './MessageList';
import { MessageListModel } from './MessageListModel';
import { getMessageRows, type MessageRow } from './messageRows';

interface ConversationScrollViewProps
  extends Pick<MessageBoxProps, 'conversation' | 'navigate' | 'onShowCallOptions' | 'readOnly'>,
    Omit<ComponentProps<typeof MessageList>, 'rows' | 'renderRow' | 'header'> {
  messages: readonly Message[];
}

/** The messages of a conversation, each of which can be selected. */
export const ConversationScrollView = observer(
  ({
    conversation,
    messages,
    navigate,
    onShowCallOptions,
    readOnly,
    ...view
  }: ConversationScrollViewProps) => {
    const list = useScreenModel(() => new MessageListModel());
    const renderRow = useCallback(
      ({ item }: { item: MessageRow }) => (
        <Row {...{ ...item, list, conversation, navigate, onShowCallOptions, readOnly }} />
      ),
      [list, conversation, navigate, onShowCallOptions, readOnly],
    );

    return <MessageList {...view} rows={getMessageRows(conversation, messages)} renderRow={renderRow} />;
  },
);

interface RowProps
  extends MessageRow,
    Pick<MessageBoxProps, 'conversation' | 'navigate' | 'onShowCallOptions'> {
  list: MessageListModel;
  readOnly?: boolean;
}

const Row = observer(({ headerDate, list, ...box }: RowProps) => {
  const { firstInGroup, lastMessageOnList, message } = box;
  const { doubleSelectedMessageId, singleSelectedMessageId } = list;
  const isSelected = (id: string | undefined) => (id ? id === message.messageId : lastMessageOnList);
  return (
    <>
      {firstInGroup && (
        <View style={styles.day}>
          {headerDate && <DateText date={headerDate} dateFormatter={getDisplayDay} style={styles.date} />}
        </View>
      )}
      <MessageItem
        {...box}
        singleSelected={isSelected(singleSelectedMessageId)}
        doubleSelected={isSelected(doubleSelectedMessageId)}
        handleSelectMessage={list.handleSelectMessage}
        messageTextWidths={list.messageTextWidths}
      />
    </>
  );
});

const styles = StyleSheet.create({
  /** Also without a date it sets the groups apart. */
  day: { paddingVertical: 22, alignItems: 'center' },
  date: { ...Typography.ExtraSmall1, color: Palette.DarkGrey },
});
