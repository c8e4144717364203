import { observer } from 'mobx-react-lite';
import { type ComponentProps, useCallback } from 'react';
import { useScreenModel } from '../../app/ScreenModel';
import type { Message } from '../../messaging/messages/Message';
import type { MessageInConversation } from './MessageBox';
import { MessageItem } from './MessageItem';
import { MessageList } from './MessageList';
import { MessageListModel } from './MessageListModel';
import { getMessageRows, type MessageRow } from './messageRows';

interface ConversationScrollViewProps
  extends Pick<MessageInConversation, 'conversation' | 'navigate' | 'onShowCallOptions' | 'readOnly'>,
    Pick<ComponentProps<typeof MessageList>, 'initialArchiveId' | 'isUpToDate' | 'ref'> {
  messages: readonly Message[];
  /** Called near the newest message. `onEndReached` is called near the oldest one. */
  onStartReached?: () => void;
  onEndReached?: () => void;
}

/** The messages of a conversation, each of which can be selected. */
export const ConversationScrollView = observer(
  ({
    conversation,
    messages,
    navigate,
    onShowCallOptions,
    readOnly,
    onStartReached,
    onEndReached,
    ...view
  }: ConversationScrollViewProps) => {
    const list = useScreenModel(() => new MessageListModel());
    const renderRow = useCallback(
      ({ item }: { item: MessageRow }) => (
        <MessageItem {...{ ...item, list, conversation, navigate, onShowCallOptions, readOnly }} />
      ),
      [list, conversation, navigate, onShowCallOptions, readOnly],
    );
    return (
      <MessageList
        {...view}
        rows={getMessageRows(conversation, messages)}
        renderRow={renderRow}
        onNewestReached={onStartReached}
        onOldestReached={onEndReached}
      />
    );
  },
);
