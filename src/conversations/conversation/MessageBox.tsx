import type { Id } from 'core-client';
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayTime } from '../../app/dates/dateHelpers';
import { commonMessages } from '../../app/language/commonMessages';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { ConversationBase } from '../../messaging/conversations/ConversationBase';
import { ConversationChannel } from '../../messaging/conversations/conversationChannel';
import type { FileReference } from '../../messaging/files/FileReference';
import { AckStatus } from '../../messaging/messages/ackStatus';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { Avatar } from '../../ui/avatars/Avatar';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_caret } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { CallLogMessage } from '../messages/CallLogMessage';
import { FileMessage } from '../messages/FileMessage';
import { ImageMessage } from '../messages/ImageMessage';
import { TextMessage } from '../messages/TextMessage';
import { messageBoxMessages } from '../messages/texts';
import { ConversationActionLine } from './ConversationActionLine';
import { AVATAR_GUTTER } from './layout';
import { getLabelsAction, showMessageOptions } from './messageOptions';
import type { MessageRow } from './messageRows';
import { ReadByList } from './ReadByList';

/** Which message was tapped, and where in its group it stands. */
export interface MessageTap {
  selectedMessageId: Id;
  firstMessageInGroup: boolean;
  lastMessageInGroup: boolean;
}

export interface MessageBoxProps extends Omit<MessageRow, 'headerDate'> {
  conversation: ConversationBase;
  navigate: ScreenNavigation['navigate'];
  /** Shown where nobody can answer. */
  readOnly?: boolean;
  /** Shows its time. */
  singleSelected?: boolean;
  /** Shows also who has read it. */
  doubleSelected?: boolean;
  handleSelectMessage?: (tap: MessageTap) => void;
  onShowCallOptions?: () => void;
}

const MISSING_CALL_LOG = 'CALL LOG';

/** A message with all that belongs to it: its author, its time, what was answered to it and who has read it. */
export const MessageBox = observer((props: MessageBoxProps & { messageTextWidth?: number }) => {
  const { conversation, direction, message, person, readOnly } = props;
  if (message.conversationAction) {
    return <ConversationActionLine message={message} />;
  }
  if (message.body === MISSING_CALL_LOG && !message.callLog) {
    return null;
  }
  const isIncoming = direction === 'in';
  const isOwn = person.jid === StoreAwareModel.stores.userStore.jid;
  const hasLeftGutter = isIncoming && !conversation.isOneToOne;
  const hasRightGutter = !isIncoming && (readOnly || (!isOwn && !conversation.isOneToOne));
  const side = isIncoming ? styles.left : styles.right;

  return (
    <>
      <View style={styles.row}>
        {hasLeftGutter && <Gutter {...props} />}
        <View style={[styles.column, side]}>
          <Header {...props} />
          <Labels {...props} />
          <Bubble {...props} />
        </View>
        {hasRightGutter && <Gutter {...props} />}
      </View>
      <View
        style={[styles.below, hasLeftGutter && styles.afterGutter, hasRightGutter && styles.beforeGutter]}
      >
        <View style={[styles.lines, side]}>
          <LinesBelow {...props} />
        </View>
      </View>
    </>
  );
});

/** The author's picture, beside the last of a group of messages. */
const Gutter = observer(({ direction, lastInGroup, person }: MessageBoxProps) => (
  <View style={[styles.gutter, direction === 'out' && styles.rightGutter]}>
    {lastInGroup && (
      <Avatar
        size="small"
        text={person.name}
        src={person.avatar}
        status={person.presenceStatus}
        uniqueValue={person.jid}
      />
    )}
  </View>
));

/** Who has written, or on which channel, and when: once for a group, and for a message that was tapped. */
const Header = observer((props: MessageBoxProps) => {
  const { date, doubleSelected, firstInGroup, lastMessageOnList, singleSelected } = props;
  const label = useHeaderLabel(props);
  const time = date ? getDisplayTime(date) : '';
  if (firstInGroup) {
    return <Text style={styles.header}>{label ? `${label} ${time}` : time}</Text>;
  }
  return (singleSelected || doubleSelected) && !lastMessageOnList ? (
    <Text style={styles.header}>{time}</Text>
  ) : null;
});

function useHeaderLabel({ conversation, message, person, subConversation }: MessageBoxProps): string {
  const { formatMessage } = useIntl();
  const { conversationItemChannelChat, conversationItemInternalNoteHeader, conversationItemThreadHeader } =
    messageBoxMessages;
  if (conversation.isGroup) {
    const { firstName, name } = person;
    return firstName && (conversation as Conversation).isPeopleOnlyFirstName(firstName) ? firstName : name;
  }
  if (subConversation) {
    return formatMessage(
      subConversation.isInternalNote ? conversationItemInternalNoteHeader : conversationItemThreadHeader,
    );
  }
  const channel = message.channel || (conversation as Conversation).channel;
  if (conversation.isCSG && channel === ConversationChannel.CHAT) {
    const text = formatMessage(conversationItemChannelChat);
    return text.charAt(0).toUpperCase() + text.slice(1).toLowerCase();
  }
  return channel && (conversation.isCSG || channel === ConversationChannel.SMS) ? channel.toUpperCase() : '';
}

const Labels = observer(({ message: { selectedLabelTypes } }: MessageBoxProps) =>
  selectedLabelTypes.length ? (
    <View style={styles.labels}>
      {selectedLabelTypes.map(({ color, id }) => (
        <View key={id} style={[styles.label, { backgroundColor: color }]} />
      ))}
    </View>
  ) : null,
);

const Bubble = observer((props: MessageBoxProps & { messageTextWidth?: number }) => {
  const { message, direction, firstInGroup, lastInGroup, subConversation } = props;
  const { acknowledged: ack, callLog, references, translation } = message;
  const [file] = references;
  if (file?.type === 'file') {
    const FileBubble = (file as FileReference).isImage ? ImageMessage : FileMessage;
    return <FileBubble fileReference={file as FileReference} ack={ack} />;
  }
  if (callLog) {
    return (
      <CallLogMessage
        callLog={callLog}
        onCallBackClick={props.onShowCallOptions}
        onShowLabels={getLabelsAction(props)}
      />
    );
  }
  // Until it is there, and for a language that nobody translates, the text stays as it was written.
  const translated = translation.translated ? translation.text : undefined;
  return (
    <TextMessage
      messageId={message.archiveId!}
      content={translated ?? message.content}
      // They count the letters of the original.
      references={translated === undefined ? references : undefined}
      isIncoming={direction === 'in'}
      lastInGroup={lastInGroup}
      isInternalNote={subConversation?.isInternalNote}
      channel={message.channel as ConversationChannel}
      messageTextWidth={props.messageTextWidth}
      readOnly={props.readOnly}
      ack={ack}
      onPress={() =>
        props.handleSelectMessage?.({
          selectedMessageId: message.messageId!,
          firstMessageInGroup: firstInGroup,
          lastMessageInGroup: lastInGroup,
        })
      }
      onLongPress={() => showMessageOptions(props)}
    />
  );
});

const LinesBelow = observer((props: MessageBoxProps) => {
  const { conversation, direction, doubleSelected, lastMessageOnList, message, subConversation } = props;
  const { formatMessage } = useIntl();
  const isIncoming = direction === 'in';

  if (message.acknowledged === AckStatus.ACKNOWLEDGE_TIME_OUT && !subConversation) {
    return (
      <PlatformTouchable
        // It shows again when there is still no answer.
        onPress={() => conversation.resendMessage(message.messageId!).catch(() => {})}
      >
        <View style={styles.resend}>
          <Text style={styles.alert}>{formatMessage(messageBoxMessages.ackFailTop)}</Text>
          <Text style={styles.alert}>{formatMessage(messageBoxMessages.ackFailBottom)}</Text>
        </View>
      </PlatformTouchable>
    );
  }
  const readBy =
    doubleSelected || lastMessageOnList ? conversation.getPeopleWhoReadMessage(message.messageId!) : [];
  const { fromNumber, toNumber } = message.smsData ?? {};
  const number = isIncoming ? fromNumber : toNumber;
  const { smsSentFrom, smsSentTo } = messageBoxMessages;
  return (
    <>
      {subConversation && <Replies subConversation={subConversation} navigate={props.navigate} />}
      {readBy.length > 0 && (
        <ReadByList
          readBy={readBy}
          conversation={conversation}
          displayMode={lastMessageOnList ? 'avatar' : 'text'}
          isIncoming={isIncoming}
        />
      )}
      {doubleSelected && message.channel === ConversationChannel.SMS && number && (
        <Text style={styles.header}>{formatMessage(isIncoming ? smsSentFrom : smsSentTo, { number })}</Text>
      )}
    </>
  );
});

/** Leads to what was answered to the message apart from the others. */
const Replies = observer(
  ({
    navigate,
    subConversation,
  }: {
    navigate: MessageBoxProps['navigate'];
    subConversation: Conversation;
  }) => {
    const { formatMessage } = useIntl();
    const { subConversationRepliesNumber: repliesNumber, unreadMessagesCount: count } = subConversation;
    if (repliesNumber <= 0) {
      return null;
    }
    return (
      <PlatformTouchable onPress={() => navigate('SubConversation', { subConversation })}>
        <View style={styles.replies}>
          <Text style={styles.repliesText}>
            {formatMessage(commonMessages.repliesNumber, { repliesNumber })}
            {count > 0 && ` (${formatMessage(commonMessages.newCounter, { count })})`}
          </Text>
          <PictureView src={icon_caret} style={styles.caret} />
        </View>
      </PlatformTouchable>
    );
  },
);

const line = { ...Typography.ExtraSmall1, color: Palette.DarkGrey };

const styles = StyleSheet.create({
  row: { flexDirection: 'row' },
  column: { flex: 1, minWidth: 0, gap: 4 },
  left: { alignItems: 'flex-start', paddingRight: AVATAR_GUTTER },
  right: { alignItems: 'flex-end', paddingLeft: AVATAR_GUTTER },
  gutter: { width: AVATAR_GUTTER, justifyContent: 'flex-end', alignItems: 'flex-start' },
  rightGutter: { alignItems: 'flex-end' },
  header: line,
  labels: { flexDirection: 'row', gap: 4 },
  label: { width: 8, height: 8, borderRadius: 4 },
  below: { flexDirection: 'row' },
  afterGutter: { paddingLeft: AVATAR_GUTTER },
  beforeGutter: { paddingRight: AVATAR_GUTTER },
  lines: { flex: 1, gap: 4 },
  replies: { flexDirection: 'row', alignItems: 'center', paddingVertical: 8, gap: 2 },
  repliesText: { ...Typography.Small1, color: Palette.Accent },
  caret: { width: 16, height: 16, tintColor: Palette.Accent },
  resend: { paddingVertical: 4 },
  alert: { ...Typography.ExtraSmall1, color: Palette.AlertRed, textAlign: 'right' },
});
