/*
 * Draws one message with its author's avatar, name and time, and shows how far its delivery has
 * come. A message being resent gets a tinted box with a picture inside it; one that has timed out
 * gets the same box with a control to retry below it. The time of an answered original, where the
 * message is a copy of one, takes precedence over the date passed in. Only references of type
 * mention are handed to the text, and a message without a description is drawn as empty text.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayDateAndTime } from '../../app/dates/dateHelpers';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { AckStatus } from '../../messaging/messages/ackStatus';
import { getAnsweredTime } from '../../messaging/messages/answeredCopy';
import type { Message } from '../../messaging/messages/Message';
import { getMessageTextDesc } from '../../messaging/messages/messageTextDesc';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import { Avatar } from '../../ui/avatars/Avatar';
import { DateText } from '../../ui/text/DateText';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { MessageText } from '../messages/MessageText';
import { ResendControl } from '../messages/ResendControl';
import { ResendingPicture } from '../messages/ResendingPicture';

interface SubConversationMessageItemProps {
  /**
   * Needed only by the retry control, which appears once a message has timed out.
   */
  conversation: Conversation;
  message: Message;
  /**
   * Supplied by the caller instead of being read from the message. The first name is displayed if
   * there is one, otherwise the full name, while the avatar is always given the full name.
   */
  person: ConversationPerson;
  /** The time of the author's first message in this group. */
  date: Date | undefined;
  /** The message that the subtopic or note is about. */
  isFirstMessage: boolean;
}

/** One message of a subtopic, or of an internal note. */
export const SubConversationMessageItem = observer(
  ({ conversation, message, person, date, isFirstMessage }: SubConversationMessageItemProps) => (
    <View style={styles.row}>
      <Avatar
        size="semiSmall"
        src={person.avatar}
        text={person.name}
        status={person.presenceStatus}
        uniqueValue={person.jid}
      />
      <View style={styles.column}>
        <View style={styles.line}>
          <Text style={styles.author} numberOfLines={1}>
            {person.firstName || person.name}
          </Text>
          <DateText
            date={getAnsweredTime(message) ?? date}
            dateFormatter={getDisplayDateAndTime}
            style={styles.date}
          />
        </View>
        <View style={[isFirstMessage && styles.opening, isUndelivered(message) && styles.undelivered]}>
          <Text style={styles.text}>
            <MessageText
              content={getMessageTextDesc(message) ?? ''}
              references={message.references.filter(({ type }) => type === 'mention')}
              mentionStyle={Typography.Small3}
              linkStyle={styles.link}
            />
          </Text>
          {message.acknowledged === AckStatus.RESEND && <ResendingPicture />}
        </View>
        {message.acknowledged === AckStatus.ACKNOWLEDGE_TIME_OUT && (
          <ResendControl message={message} conversation={conversation} textAlign="left" />
        )}
      </View>
    </View>
  ),
);

/**
 * Covers both the message that is being sent again and the one that has given up, so the tint
 * remains when a retry moves the message from one state to the other. Any other status leaves the
 * box plain.
 */
function isUndelivered({ acknowledged }: Message): boolean {
  return acknowledged === AckStatus.RESEND || acknowledged === AckStatus.ACKNOWLEDGE_TIME_OUT;
}

/**
 * The base of both the date and the author's name. The component's date prop hides this constant
 * inside the component, but the styles below are outside its scope and read this one. The const
 * assertion keeps 'left' a literal type, as a text style requires.
 */
const date = { ...Typography.ExtraSmall1, color: Palette.DarkGrey, textAlign: 'left' } as const;

/**
 * A first message that is undelivered gets both box styles, and the later one wins where they
 * overlap: padding 12 by 8 instead of 16, radius 6 instead of 8, and the red tint instead of grey.
 * The square top right corner remains, since only the opening style sets it. The tint appends two
 * hex digits for opacity, 0x32 = 50 of 255 or about 20%, which requires AlertRed to be a six-digit
 * hex colour. In the line above, only the author shrinks, so a long name is cut before the date.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12, paddingHorizontal: 16, paddingBottom: 16 },
  column: { flex: 1, gap: 4 },
  line: { flexDirection: 'row', gap: 6 },
  author: { ...date, flexShrink: 1 },
  date,
  opening: {
    alignSelf: 'flex-start',
    padding: 16,
    borderRadius: 8,
    borderTopRightRadius: 0,
    backgroundColor: Palette.LightGrey,
  },
  undelivered: {
    alignSelf: 'flex-start',
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 6,
    backgroundColor: `${Palette.AlertRed}32`,
  },
  text: { ...Typography.Small1, textAlign: 'left' },
  link: { color: Palette.DarkBlue },
});
