import { LegendList, type LegendListRef } from '@legendapp/list/react-native';
import type { ArchiveId } from 'core-client';
import { observer } from 'mobx-react-lite';
import { type Ref, useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { getDisplayDay } from '../../app/dates/dateHelpers';
import { useScreenModel } from '../../app/ScreenModel';
import type { Message } from '../../messaging/messages/Message';
import { DateText } from '../../ui/text/DateText';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import type { MessageBoxProps } from './MessageBox';
import { MessageItem } from './MessageItem';
import { MessageListModel } from './MessageListModel';
import { getMessageRows, type MessageRow } from './messageRows';

interface ConversationScrollViewProps
  extends Pick<MessageBoxProps, 'conversation' | 'navigate' | 'onShowCallOptions' | 'readOnly'> {
  messages: readonly Message[];
  /** The newest message, at the bottom, comes near. */
  onStartReached?: () => void;
  /** The oldest message, at the top, comes near. */
  onEndReached?: () => void;
  /** The list opens on this message and not on the newest one. */
  initialArchiveId?: ArchiveId;
  ref?: Ref<LegendListRef>;
}

/**
 * The messages of a conversation. They stand at the bottom and grow upwards: whoever reads the newest one sees the
 * next one come, and nothing that is added above or below moves what somebody reads further up.
 */
export const ConversationScrollView = observer(
  ({
    conversation,
    messages,
    navigate,
    onShowCallOptions,
    readOnly,
    onStartReached,
    onEndReached,
    initialArchiveId,
    ref,
  }: ConversationScrollViewProps) => {
    const list = useScreenModel(() => new MessageListModel());
    const rows = getMessageRows(conversation, messages);
    const [initialPlace] = useState(() =>
      initialArchiveId ? rows.findIndex(({ message }) => message.archiveId === initialArchiveId) : -1,
    );
    const renderRow = useCallback(
      ({ item }: { item: MessageRow }) => (
        <Row {...{ ...item, list, conversation, navigate, onShowCallOptions, readOnly }} />
      ),
      [list, conversation, navigate, onShowCallOptions, readOnly],
    );

    return (
      <LegendList
        ref={ref}
        data={rows}
        keyExtractor={keyOf}
        renderItem={renderRow}
        estimatedItemSize={ESTIMATED_HEIGHT}
        drawDistance={DRAWN_BEYOND_EDGE}
        alignItemsAtEnd
        maintainVisibleContentPosition
        maintainScrollAtEnd
        maintainScrollAtEndThreshold={0.02}
        {...(initialPlace >= 0
          ? { initialScrollIndex: { index: initialPlace, viewPosition: 0.5 } }
          : { initialScrollAtEnd: true })}
        // To the list the top is its start.
        onStartReached={onEndReached}
        onStartReachedThreshold={LOADED_BEYOND_EDGE}
        onEndReached={onStartReached}
        onEndReachedThreshold={LOADED_BEYOND_EDGE}
        keyboardShouldPersistTaps="handled"
        style={styles.list}
        contentContainerStyle={styles.content}
      />
    );
  },
);

const ESTIMATED_HEIGHT = 80;
const DRAWN_BEYOND_EDGE = 500;
/** In heights of the list. */
const LOADED_BEYOND_EDGE = 2;

const keyOf = ({ message }: MessageRow) => message.messageId!;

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
  list: { flex: 1 },
  content: { paddingBottom: 8 },
  /** Also without a date it sets the groups apart. */
  day: { paddingVertical: 22, alignItems: 'center' },
  date: { ...Typography.ExtraSmall1, color: Palette.DarkGrey },
});
