import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayDateAndTime } from '../../app/dates/dateHelpers';
import type { Message } from '../../messaging/messages/Message';
import { getMessageTextDesc } from '../../messaging/messages/messageTextDesc';
import type { Member } from '../../people/members/Member';
import { Avatar } from '../../ui/avatars/Avatar';
import { DateText } from '../../ui/text/DateText';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { MessageText } from '../messages/MessageText';

interface SubConversationMessageItemProps {
  message: Message;
  person: Member;
  /** When the author began to write, a few messages earlier perhaps. */
  date: Date | undefined;
  /** It is what the others are about. */
  isFirstMessage: boolean;
}

/** One message of a subtopic, or of an internal note. */
export const SubConversationMessageItem = observer(
  ({ message, person, date, isFirstMessage }: SubConversationMessageItemProps) => (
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
            {person.firstName}
          </Text>
          <DateText date={date} dateFormatter={getDisplayDateAndTime} style={styles.date} />
        </View>
        <View style={isFirstMessage && styles.opening}>
          <Text style={styles.text}>
            <MessageText
              content={getMessageTextDesc(message) ?? ''}
              references={message.references.filter(({ type }) => type === 'mention')}
              mentionStyle={Typography.Small3}
              linkStyle={styles.link}
            />
          </Text>
        </View>
      </View>
    </View>
  ),
);

const date = { ...Typography.ExtraSmall1, color: Palette.DarkGrey, textAlign: 'left' } as const;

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
  text: { ...Typography.Small1, textAlign: 'left' },
  link: { color: Palette.DarkBlue },
});
