import { observer } from 'mobx-react-lite';
import { type ComponentProps, useMemo } from 'react';
import { useScreenModel } from '../../app/ScreenModel';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Message } from '../../messaging/messages/Message';
import type { MessageInConversation } from './MessageBox';
import { ListOfMessageContext, MessageItem } from './MessageItem';
import { MessageList } from './MessageList';
import { MessageListModel } from './MessageListModel';
import { getMessageRows, type MessageRow } from './messageRows';

interface ConversationScrollViewProps
  extends Pick<MessageInConversation, 'conversation' | 'navigate' | 'onShowCallOptions' | 'readOnly'>,
    Pick<ComponentProps<typeof MessageList>, 'initialArchiveId' | 'isUpToDate' | 'onAtEnd' | 'ref'> {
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
    // Observed, since another time zone has other days.
    void StoreAwareModel.stores.datesStore.currentDateStamp;
    const shared = useMemo(
      () => ({ list, conversation, navigate, onShowCallOptions, readOnly }),
      [list, conversation, navigate, onShowCallOptions, readOnly],
    );
    return (
      <ListOfMessageContext value={shared}>
        <MessageList
          {...view}
          rows={getMessageRows(conversation, messages)}
          renderRow={renderRow}
          onNewestReached={onStartReached}
          onOldestReached={onEndReached}
        />
      </ListOfMessageContext>
    );
  },
);

/** One for all lists: by it, too, the next list knows how high the rows were. */
const renderRow = ({ item }: { item: MessageRow }) => <MessageItem {...item} />;
