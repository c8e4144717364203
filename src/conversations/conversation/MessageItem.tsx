import { observer } from 'mobx-react-lite';
import { createContext, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { getDisplayDay } from '../../app/dates/dateHelpers';
import { DateText } from '../../ui/text/DateText';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { MessageBox, type MessageInConversation } from './MessageBox';
import type { MessageListModel } from './MessageListModel';
import type { MessageRow } from './messageRows';

/** What all messages of a list have in common. */
interface ListOfMessage extends Omit<MessageInConversation, keyof MessageRow> {
  list: MessageListModel;
}

export const ListOfMessageContext = createContext<ListOfMessage>(undefined!);

/** One message in a list. The first one of a day has the date above it. */
export const MessageItem = observer(({ headerDate, ...row }: MessageRow) => {
  const { list, ...shared } = useContext(ListOfMessageContext);
  const { firstInGroup, lastMessageOnList, message } = row;
  const { doubleSelectedMessageId, messageTextWidths, singleSelectedMessageId } = list;
  // Without a selection the newest message counts as tapped twice.
  const isSelected = (id: string | undefined) => (id ? id === message.messageId : lastMessageOnList);
  return (
    <>
      {firstInGroup && (
        <View style={styles.day}>
          {headerDate && <DateText date={headerDate} dateFormatter={getDisplayDay} style={styles.date} />}
        </View>
      )}
      <MessageBox
        {...row}
        {...shared}
        singleSelected={isSelected(singleSelectedMessageId)}
        doubleSelected={isSelected(doubleSelectedMessageId)}
        handleSelectMessage={list.handleSelectMessage}
        messageTextWidth={messageTextWidths.get(message.archiveId!)}
      />
    </>
  );
});

const styles = StyleSheet.create({
  /** Also without a date it separates the groups. */
  day: { paddingVertical: 22, alignItems: 'center' },
  date: { ...Typography.ExtraSmall1, color: Palette.DarkGrey },
});
