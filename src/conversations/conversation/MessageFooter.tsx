/*
 * Draws what stands below a message bubble, or nothing when there is nothing to tell.
 * mayHaveFooter is a cheap check made from the props alone; it answers yes more often than
 * something is drawn, so MessageFooter still decides for itself. That component collects its lines
 * in order: replies first, then either the resend control or the readers and the SMS number.
 * Whatever concerns the message's sending or reading is asked of the conversation that getHolder
 * finds, which needn't be the one on screen.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { useIntl } from 'react-intl';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { commonMessages } from '../../app/language/commonMessages';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { ConversationChannel } from '../../messaging/conversations/conversationChannel';
import { AckStatus } from '../../messaging/messages/ackStatus';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_caret } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { ResendControl } from '../messages/ResendControl';
import { messageBoxMessages } from '../messages/texts';
import type { MessageInConversation } from './MessageBox';
import { ReadByList } from './ReadByList';

interface MessageFooterProps extends MessageInConversation {
  /**
   * MessageItem sets this for the last message too, as long as no message is double-selected.
   */
  doubleSelected: boolean;
  /** Puts it under the bubble. */
  place: StyleProp<ViewStyle>;
}

/** Most messages have none, so most rows do without the component. */
export const mayHaveFooter = (props: Omit<MessageFooterProps, 'place'>): boolean =>
  !!props.subConversation ||
  props.doubleSelected ||
  props.lastMessageOnList ||
  props.message.acknowledged === AckStatus.ACKNOWLEDGE_TIME_OUT;

/** Below a message: that it failed, its replies, or who has read it. */
export const MessageFooter = observer((props: MessageFooterProps) => {
  const { conversation, direction, doubleSelected, lastMessageOnList, message, subConversation } = props;
  const { formatMessage } = useIntl();
  const isIncoming = direction === 'in';
  // Filled from top to bottom in the order of the pushes. As the lines are rendered as an array,
  // each needs its own key.
  const lines: ReactNode[] = [];

  if (subConversation && subConversation.subConversationRepliesNumber > 0) {
    lines.push(<Replies key="replies" subConversation={subConversation} navigate={props.navigate} />);
  }
  // A message that timed out offers resending in place of readers and number. With a subtopic the
  // condition fails even after a timeout, so the second branch can still apply.
  if (message.acknowledged === AckStatus.ACKNOWLEDGE_TIME_OUT && !subConversation?.isSubtopic) {
    lines.push(
      <ResendControl key="resend" message={message} conversation={getHolder(props)} textAlign="right" />,
    );
  } else if (doubleSelected || lastMessageOnList) {
    const readBy = getHolder(props).getPeopleWhoReadMessage(message.messageId!);
    if (readBy.length) {
      // Being last wins over being selected: a last message that is also double-selected shows
      // avatars, not text.
      const displayMode = lastMessageOnList ? 'avatar' : 'text';
      lines.push(<ReadByList key="readBy" {...{ readBy, conversation, displayMode, isIncoming }} />);
    }
    // Without SMS data both numbers are undefined, and the line below is left out.
    const { fromNumber, toNumber } = message.smsData ?? {};
    const number = isIncoming ? fromNumber : toNumber;
    if (doubleSelected && message.channel === ConversationChannel.SMS && number) {
      const text = isIncoming ? messageBoxMessages.smsSentFrom : messageBoxMessages.smsSentTo;
      lines.push(
        <Text key="number" style={styles.number}>
          {formatMessage(text, { number })}
        </Text>,
      );
    }
  }
  // An empty footer must be null, since the view's top padding would otherwise leave a gap of 4.
  return lines.length ? <View style={[props.place, styles.footer]}>{lines}</View> : null;
});

/** The conversation that holds the message: it can be another one of the merge view, or an internal note. */
function getHolder({ conversation, message, subConversation }: MessageInConversation): AnyConversation {
  // An internal note is taken without looking the message up in it.
  if (subConversation?.isInternalNote) {
    return subConversation;
  }
  // The open conversation is searched before the merged ones, so it wins if several hold the
  // message, and it is also the fallback if none does.
  const holds = (one: AnyConversation) => !!one.getMessageById(message.messageId!);
  return [conversation, ...conversation.conversationsInMergeView].find(holds) ?? conversation;
}

interface RepliesProps extends Pick<MessageInConversation, 'navigate'> {
  subConversation: Conversation;
}

/** Opens the message's subtopic. */
const Replies = observer(({ navigate, subConversation }: RepliesProps) => {
  const { formatMessage } = useIntl();
  // The unread count follows in brackets only above zero: 5 replies with 2 unread show both
  // numbers, 5 with none unread just the first.
  const { subConversationRepliesNumber: repliesNumber, unreadMessagesCount: count } = subConversation;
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
});

const line = { ...Typography.ExtraSmall1, color: Palette.DarkGrey };

const styles = StyleSheet.create({
  footer: { gap: 4, paddingTop: 4 },
  number: line,
  replies: { flexDirection: 'row', alignItems: 'center', paddingVertical: 4, gap: 2 },
  repliesText: { ...Typography.Small1, color: Palette.Accent },
  caret: { width: 16, height: 16, tintColor: Palette.Accent },
});
