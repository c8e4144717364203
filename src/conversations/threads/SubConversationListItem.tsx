/*
 * Shows a subtopic or note as a card that opens it: the text of its first message, the number of
 * replies, the age of the latest message and a counter of unread ones. The values are read from
 * the observed conversation during rendering, so the card follows changes to them. A press
 * navigates with the conversation object itself as the parameter, not with an id.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getElapsedTime } from '../../app/dates/dateHelpers';
import { commonMessages } from '../../app/language/commonMessages';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { getMessageTextDesc } from '../../messaging/messages/messageTextDesc';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { ConversationAvatar } from '../../ui/avatars/ConversationAvatar';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_caret } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';

interface SubConversationListItemProps {
  conversation: Conversation;
  navigate: ScreenNavigation['navigate'];
}

/** A subtopic or an internal note, with its first and its latest messages. */
export const SubConversationListItem = observer(
  ({ conversation, navigate }: SubConversationListItemProps) => {
    const { formatMessage } = useIntl();
    // The two messages have different roles: the first supplies the card's text, the last regular
    // one only its time. Either may be absent, in which case the card is drawn without that part.
    const { firstMessage, lastRegularMessage, subConversationRepliesNumber, unreadMessagesCount } =
      conversation;
    const replies = formatMessage(commonMessages.repliesNumber, {
      repliesNumber: subConversationRepliesNumber,
    });
    // Without a regular message the time of the first message counts. If there is neither, or the
    // message has no timestamp, the time is undefined.
    const time = (lastRegularMessage ?? firstMessage)?.timestamp;
    // Stays undefined without a time, so that the line below shows the replies alone, with no
    // dangling dash.
    const ago = time && `${getElapsedTime(time)} ${formatMessage(commonMessages.timeAgo)}`;

    // The avatar comes last, since later siblings are painted over earlier ones and it has to lie
    // on top of the card's corner. The red dot and the counter appear together, and only above
    // zero unread messages.
    return (
      <PlatformTouchable onPress={() => navigate('SubConversation', { subConversation: conversation })}>
        <View style={styles.row}>
          <View style={styles.card}>
            <Text style={styles.text} numberOfLines={2}>
              {firstMessage && getMessageTextDesc(firstMessage)}
            </Text>
            <View style={styles.line}>
              <Text style={styles.replies} numberOfLines={1}>
                {ago ? `${replies} - ${ago}` : replies}
              </Text>
              {unreadMessagesCount > 0 && (
                <>
                  <View style={styles.dot} />
                  <Text style={styles.unread}>
                    {formatMessage(commonMessages.newCounter, { count: unreadMessagesCount })}
                  </Text>
                </>
              )}
              <PictureView src={icon_caret} style={styles.caret} />
            </View>
          </View>
          <ConversationAvatar conversation={conversation} size="semiSmall" withBorder style={styles.avatar} />
        </View>
      </PlatformTouchable>
    );
  },
);

/**
 * The avatar is positioned against the row, 16 from its left edge and at its top. The card begins
 * at 16 + 11 = 27 and 20 further down, so the avatar sticks out by 11 to the left and 20 above.
 * The card's left padding of 28 starts the text at 55, to leave room for the avatar; these numbers
 * have to change together with its size.
 */
const styles = StyleSheet.create({
  row: { paddingHorizontal: 16, paddingBottom: 16 },
  card: {
    marginTop: 20,
    marginLeft: 11,
    paddingLeft: 28,
    paddingRight: 12,
    paddingVertical: 12,
    gap: 8,
    borderBottomLeftRadius: 8,
    backgroundColor: Palette.LightGrey,
  },
  text: { ...Typography.Small1, textAlign: 'left' },
  line: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  replies: { ...Typography.ExtraSmall1, color: Palette.DarkGrey, flex: 1, textAlign: 'left' },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: Palette.AlertRed },
  unread: { ...Typography.ExtraSmall3, color: Palette.Accent },
  caret: { width: 16, height: 16, tintColor: Palette.DarkGrey },
  avatar: { position: 'absolute', top: 0, left: 16 },
});
