/*
 * Draws one row of a conversation. An action becomes a plain line and a call whose log is absent
 * becomes nothing; anything else gets a header, label dots, a bubble and perhaps an avatar and a
 * footer. The direction picks the side on which these stand, and the bubble's kind follows from
 * the message: a file first, then a call, then text. The component keeps no state of its own:
 * selection comes in through the props, and taps go back to the list.
 */
import { observer } from 'mobx-react-lite';
import { type IntlShape, useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayTime } from '../../app/dates/dateHelpers';
import { isolated } from '../../app/language/isolated';
import { upperFirst } from '../../app/language/upperFirst';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import { ConversationChannel } from '../../messaging/conversations/conversationChannel';
import { FileReference } from '../../messaging/files/FileReference';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { conversationsMessages } from '../list/texts';
import { CallLogMessage } from '../messages/CallLogMessage';
import { FileMessage } from '../messages/FileMessage';
import { ImageMessage } from '../messages/ImageMessage';
import { TextMessage } from '../messages/TextMessage';
import { messageBoxMessages } from '../messages/texts';
import { ConversationActionLine } from './ConversationActionLine';
import { AVATAR_GUTTER, SIDE_SPACE } from './layout';
import { MessageFooter, mayHaveFooter } from './MessageFooter';
import type { MessageTap } from './MessageListModel';
import { getLabelsAction, showMessageOptions } from './messageOptions';
import type { MessageRow } from './messageRows';
import { renderAuthorAvatar } from './renderAuthorAvatar';

/**
 * `headerDate` is left out because nothing in the message itself draws it.
 */
export interface MessageInConversation extends Omit<MessageRow, 'headerDate'> {
  conversation: AnyConversation;
  navigate: ScreenNavigation['navigate'];
  /** For screens on which messages can't be answered. */
  readOnly?: boolean;
  onShowCallOptions?: () => void;
}

interface MessageBoxProps extends MessageInConversation {
  /** The message was tapped once: it shows its time. */
  singleSelected: boolean;
  /** The message was tapped twice: it also shows who has read it. */
  doubleSelected: boolean;
  /**
   * Gets the message's id and whether it is first or last in its group, so the list can decide
   * what is selected.
   */
  handleSelectMessage: (tap: MessageTap) => void;
  /** The text's width as Android has measured it. */
  messageTextWidth?: number;
}

/**
 * The body of a message that stands for a call. Without a call log it isn't drawn, so that this
 * text never appears as a message.
 */
const MISSING_CALL_LOG = 'CALL LOG';

/** A message with its author, time, replies and readers. Lists draw many at once, so it consists of few components. */
export const MessageBox = observer((props: MessageBoxProps) => {
  // Stands before the early returns, since a hook has to be called on every render.
  const intl = useIntl();
  const { conversation, direction, lastInGroup, message, person, readOnly } = props;
  const { body, callLog, conversationAction, selectedLabelTypes } = message;
  if (conversationAction) {
    return <ConversationActionLine message={message} />;
  }
  if (body === MISSING_CALL_LOG && !callLog) {
    return null;
  }
  const isIncoming = direction === 'in';
  const isOwn = person.jid === StoreAwareModel.stores.userStore.jid;
  // A one-to-one conversation has no avatars for incoming messages. Outgoing ones have them on a
  // read-only screen, and otherwise only if somebody other than the user wrote them in a
  // conversation that isn't one-to-one.
  const hasAvatar = isIncoming ? !conversation.isOneToOne : readOnly || !(isOwn || conversation.isOneToOne);
  // Each message of such a group keeps room for the avatar, although only the last one draws it,
  // so that the bubbles stay in line.
  const place = (hasAvatar ? besideAvatar : alone)[direction];
  const header = getHeader(props, intl);
  const author = isOwn
    ? intl.formatMessage(conversationsMessages.conversationListItemMyMessage)
    : person.name;

  return (
    <>
      <View style={[place, styles.box]}>
        {header !== '' && <Text style={[styles.header, !isIncoming && styles.ownHeader]}>{header}</Text>}
        {selectedLabelTypes.length > 0 && (
          <View style={styles.labels}>
            {selectedLabelTypes.map(({ color, id }) => (
              <View key={id} style={[styles.label, { backgroundColor: color }]} />
            ))}
          </View>
        )}
        {renderBubble(props, author)}
        {hasAvatar && lastInGroup && renderAuthorAvatar(conversation, person, avatars[direction])}
      </View>
      {mayHaveFooter(props) && <MessageFooter {...props} place={place} />}
    </>
  );
});

/** The author or the channel, and the time: above the first message of a group, and above a tapped one. */
function getHeader(props: MessageBoxProps, intl: IntlShape): string {
  const { date, doubleSelected, firstInGroup, lastMessageOnList, singleSelected } = props;
  // Observed, so that the time is redrawn in another time zone.
  void StoreAwareModel.stores.datesStore.currentDateStamp;
  // A message without a date has an empty time, and a header that ends up empty isn't drawn.
  const time = date ? getDisplayTime(date) : '';
  if (firstInGroup) {
    // The label is isolated so that a name written in the other direction can't change the order
    // of name and time.
    const label = getHeaderLabel(props, intl);
    return label ? `${isolated(label)} ${time}` : time;
  }
  // Later messages of a group show the time only while tapped, and the last one on the list
  // doesn't show it here even then.
  return (singleSelected || doubleSelected) && !lastMessageOnList ? time : '';
}

/**
 * The first rule that applies wins: the author in a group, then the kind of subtopic, then the
 * channel. An empty result leaves only the time.
 */
function getHeaderLabel(
  { conversation, message, person, subConversation }: MessageBoxProps,
  { formatMessage }: IntlShape,
): string {
  const { conversationItemChannelChat, conversationItemInternalNoteHeader, conversationItemThreadHeader } =
    messageBoxMessages;
  if (conversation.isGroup) {
    // The first name is used alone only if the conversation confirms that it suffices; otherwise,
    // or when there is none, the full name is shown.
    const { firstName, name } = person;
    return firstName && conversation.isPeopleOnlyFirstName(firstName) ? firstName : name;
  }
  if (subConversation) {
    return formatMessage(
      subConversation.isInternalNote ? conversationItemInternalNoteHeader : conversationItemThreadHeader,
    );
  }
  // An empty channel, too, falls back to that of the conversation.
  const channel = message.channel || conversation.channel;
  if (conversation.isCSG && channel === ConversationChannel.CHAT) {
    // Lowered first, so that whatever the case of the translated text, only its first letter is a
    // capital: 'CHAT' becomes 'Chat'.
    return upperFirst(formatMessage(conversationItemChannelChat).toLowerCase());
  }
  // Outside a CSG conversation only SMS is named, so an ordinary chat has no channel above its
  // messages.
  return channel && (conversation.isCSG || channel === ConversationChannel.SMS) ? channel.toUpperCase() : '';
}

function renderBubble(props: MessageBoxProps, author: string) {
  const { conversation, message, direction, firstInGroup, lastInGroup, subConversation } = props;
  const { acknowledged: ack, callLog, references, translation } = message;
  // Only the first reference decides. If it is a mention, or there are none, the message goes on
  // to be a call or a text.
  const [file] = references;
  if (file instanceof FileReference) {
    const FileBubble = file.isImage ? ImageMessage : FileMessage;
    return (
      <FileBubble {...{ ack, author }} fileReference={file} convId={message.convId} csgId={message.csgId} />
    );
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
  // A reply is sent on the customer's channel, which only the service's record tells.
  const isReply = conversation.isCSG && !subConversation;
  // With a subtopic, or outside a CSG conversation, the bubble gets just the message's own
  // channel, which may be undefined.
  const channel = message.channel ?? (isReply ? conversation.channel : undefined);
  // Fallback: the original text, until the translation is loaded or when there is none.
  const translated = translation.translated ? translation.text : undefined;
  // Content and references change together: a translation comes without references, the original
  // with them. A translation marked as done but lacking its text counts as not there.
  return (
    <TextMessage
      author={author}
      messageId={message.archiveId!}
      content={translated ?? message.content}
      // Their positions are those in the original text.
      references={translated === undefined ? references : undefined}
      isIncoming={direction === 'in'}
      lastInGroup={lastInGroup}
      isInternalNote={subConversation?.isInternalNote}
      channel={channel}
      messageTextWidth={props.messageTextWidth}
      readOnly={props.readOnly}
      ack={ack}
      onPress={() =>
        props.handleSelectMessage({
          selectedMessageId: message.messageId!,
          firstMessageInGroup: firstInGroup,
          lastMessageInGroup: lastInGroup,
        })
      }
      onLongPress={() => showMessageOptions(props)}
    />
  );
}

/** The margin on the other side, which shows whose messages they are. */
const FREE_SIDE = SIDE_SPACE + 40;
/**
 * Room for the avatar in addition to the usual space at the edge.
 */
const AVATAR_SIDE = SIDE_SPACE + AVATAR_GUTTER;

/**
 * Incoming messages lean to the left and outgoing ones to the right, with the wide margin
 * opposite.
 */
const alone = StyleSheet.create({
  in: { alignItems: 'flex-start', paddingLeft: SIDE_SPACE, paddingRight: FREE_SIDE },
  out: { alignItems: 'flex-end', paddingLeft: FREE_SIDE, paddingRight: SIDE_SPACE },
});
/**
 * Differs from `alone` only on the author's side, so a bubble here is narrower by the avatar's
 * gutter.
 */
const besideAvatar = StyleSheet.create({
  in: { alignItems: 'flex-start', paddingLeft: AVATAR_SIDE, paddingRight: FREE_SIDE },
  out: { alignItems: 'flex-end', paddingLeft: FREE_SIDE, paddingRight: AVATAR_SIDE },
});
/**
 * Taken out of the column, so the avatar adds no height and lies in the padding kept by
 * `besideAvatar`. Its offset counts from the edge of the box, not from the padding, and it ends
 * level with the bottom of the bubble.
 */
const avatars = StyleSheet.create({
  in: { position: 'absolute', bottom: 0, left: SIDE_SPACE },
  out: { position: 'absolute', bottom: 0, right: SIDE_SPACE },
});

/**
 * A label is 8 wide and high with a radius of 4, half of that, which makes it a round dot.
 */
const styles = StyleSheet.create({
  box: { gap: 4, paddingTop: 2 },
  header: { ...Typography.ExtraSmall1, color: Palette.DarkGrey },
  ownHeader: { textAlign: 'right' },
  labels: { flexDirection: 'row', gap: 4 },
  label: { width: 8, height: 8, borderRadius: 4 },
});
