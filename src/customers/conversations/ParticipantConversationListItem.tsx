/*
 * Draws one row of a customer's list of conversations: avatar, name, date, a preview of the last
 * message and the open or closed state. Everything is read from the conversation while rendering,
 * and a press hands that same object on to the conversation's screen.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayDate } from '../../app/dates/dateHelpers';
import { csgInboxMessages } from '../../inbox/inboxes/texts';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { getMessageTextDesc } from '../../messaging/messages/messageTextDesc';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { ConversationAvatar } from '../../ui/avatars/ConversationAvatar';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { icon_caret } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { DateText } from '../../ui/text/DateText';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';

/**
 * Only the navigate function is passed, and it is called detached from its navigation object, so
 * it must not depend on "this".
 */
interface ParticipantConversationListItemProps {
  conversation: CsgConversation;
  navigate: ScreenNavigation['navigate'];
}

/** The last message of one of a customer's conversations, and whether it is closed. */
export const ParticipantConversationListItem = observer(
  ({ conversation, navigate }: ParticipantConversationListItemProps) => {
    const { formatMessage } = useIntl();
    // A conversation may have no last regular message. The row then passes an undefined date and
    // shows an empty preview, but keeps its name and state.
    const { isClosed, lastRegularMessage, name } = conversation;
    // The words for the two states come from the inbox's texts, so both places change together
    // when these are edited.
    const { itemClosed, itemOpen } = csgInboxMessages;
    // The whole row is a single touch target, and the caret is just a picture. The state is put
    // into capitals after it has been translated, so translations can keep their normal spelling.
    return (
      <PlatformTouchable onPress={() => navigate('CSGConversation', { csgConversation: conversation })}>
        <View style={styles.row}>
          <ConversationAvatar conversation={conversation} size="small" />
          <View style={styles.texts}>
            <View style={styles.line}>
              <Text style={styles.name} numberOfLines={1}>
                {name}
              </Text>
              <DateText
                date={lastRegularMessage?.timestamp}
                dateFormatter={getDisplayDate}
                style={styles.date}
              />
            </View>
            <View style={styles.line}>
              <Text style={styles.message} numberOfLines={1}>
                {lastRegularMessage ? getMessageTextDesc(lastRegularMessage) : ''}
              </Text>
              <PictureView src={icon_caret} style={styles.caret} />
            </View>
            <Text style={styles.state} numberOfLines={1}>
              {formatMessage(isClosed ? itemClosed : itemOpen).toUpperCase()}
            </Text>
          </View>
        </View>
      </PlatformTouchable>
    );
  },
);

/**
 * In the first line the name may shrink and the date does not, so a long name is cut off before it
 * pushes the date out. In the second line the preview takes all the free width, which keeps the
 * caret at the right edge even when the preview is empty.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 16, padding: 16 },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 16 },
  name: { ...Typography.Regular1, flexShrink: 1, textAlign: 'left' },
  date: { ...Typography.Small2, color: Palette.DarkGrey },
  message: { ...Typography.Small2, color: Palette.DarkGrey, flex: 1, textAlign: 'left' },
  caret: { width: 16, height: 16, tintColor: Palette.DarkGrey },
  state: { ...Typography.UPPERCASE, fontSize: 10, color: Palette.DarkGrey, marginTop: 4, textAlign: 'left' },
});
