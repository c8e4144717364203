/*
 * Draws a conversation's row and decides what its second line says. A call that belongs on lists
 * comes first and also replaces the date; next comes the warning about an unsent message, then the
 * last message. The row observes the stores and the conversation, so it changes with them without
 * the list's doing. Pressing opens the conversation, and a long press offers its options through
 * the same `navigate`.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayDate } from '../../app/dates/dateHelpers';
import { commonMessages } from '../../app/language/commonMessages';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { LimitedUser } from '../../people/members/LimitedUser';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { ConversationAvatar } from '../../ui/avatars/ConversationAvatar';
import { nameWithPresence } from '../../ui/avatars/presenceText';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { GuestBadge } from '../../ui/rows/GuestBadge';
import { DateText } from '../../ui/text/DateText';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { messageBoxMessages } from '../messages/texts';
import { CallIndicator } from './CallIndicator';
import { ConversationLabelDots } from './ConversationLabelDots';
import { showConversationOptions } from './conversationOptions';
import { getLastMessageLine } from './lastMessageLine';

interface ConversationListItemProps {
  conversation: Conversation;
  navigate: ScreenNavigation['navigate'];
}

/** One conversation of a list, with its last message. */
export const ConversationListItem = observer(({ conversation, navigate }: ConversationListItemProps) => {
  const { formatMessage } = useIntl();
  const { callsStore, userStore } = StoreAwareModel.stores;
  const { name, isUnread, lastRegularMessage } = conversation;
  const lastCall = callsStore.getCallByConversation(conversation);
  // A call that isn't meant for lists is treated as none, so all decisions below need to test only
  // `call`.
  const call = lastCall?.shouldRenderOnLists ? lastCall : undefined;
  // Governs the date and the message line, not the name. With an unread message during a call, the
  // name stays emphasised and is read out as unread, while the line about the call keeps the plain
  // style.
  const isToRead = isUnread && !call;
  // One row can stand for several merged conversations, so an unsent message in any of them raises
  // the warning. During a call the line is needed for the call's state.
  const isUnsent =
    !call && conversation.conversationsInMergeView.some(({ hasUnsentMessage }) => hasUnsentMessage);

  return (
    <PlatformTouchable
      onPress={() => navigate('Conversation', { conversation })}
      onLongPress={() => showConversationOptions(conversation, navigate)}
    >
      <View style={styles.row}>
        <ConversationAvatar conversation={conversation} size="small" status={conversation.presenceStatus} />
        <View style={styles.texts}>
          <View style={styles.line}>
            <View style={styles.title}>
              <Text
                style={[styles.name, (isUnread || call) && Typography.Regular3]}
                numberOfLines={1}
                accessibilityLabel={nameWithPresence(
                  isUnread ? formatMessage(commonMessages.unread, { name }) : name,
                  conversation.presenceStatus,
                )}
              >
                {name}
              </Text>
              {conversation.isUserGuestMember && !userStore.userIsGuest && (
                <GuestBadge style={styles.badge} />
              )}
            </View>
            {call ? (
              <CallIndicator call={call} />
            ) : (
              <DateText
                date={lastRegularMessage?.timestamp}
                dateFormatter={getDisplayDate}
                style={isToRead ? styles.toRead : styles.read}
              />
            )}
          </View>
          {isUnsent ? (
            <Text style={styles.unsent} numberOfLines={1}>
              {formatMessage(messageBoxMessages.ackFailTop)}
            </Text>
          ) : (
            <Text style={isToRead ? styles.toRead : styles.read} numberOfLines={1}>
              {call
                ? formatMessage(call.isOnHold ? commonMessages.callOnHold : commonMessages.callInProgress)
                : getLastMessageLine(conversation)}
            </Text>
          )}
          <ConversationLabelDots selectedLabelTypes={conversation.selectedLabelTypes} style={styles.labels} />
          {userStore.userIsGuest && <CompanyName conversation={conversation} />}
        </View>
      </View>
    </PlatformTouchable>
  );
});

/** Guests see the company of the other person. */
const CompanyName = observer(({ conversation }: { conversation: Conversation }) => {
  // Needs a one-to-one conversation whose recipient is a `LimitedUser` with a company name. In
  // other cases, an empty name included, nothing is drawn and no margin is left behind.
  const { isGroup, recipient } = conversation;
  const companyName = !isGroup && recipient instanceof LimitedUser && recipient.companyName;
  return companyName ? (
    <Text style={styles.company} numberOfLines={1}>
      {companyName.toUpperCase()}
    </Text>
  ) : null;
});

/**
 * `title` and `name` may shrink, so a long name is cut to one line and leaves room for the badge
 * and the date or call beside it. `texts` takes the width that the avatar leaves.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 16, padding: 16 },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 16 },
  title: { flexDirection: 'row', alignItems: 'center', flexShrink: 1 },
  name: { ...Typography.Regular1, flexShrink: 1, textAlign: 'left' },
  badge: { marginLeft: 4 },
  read: { ...Typography.Small2, color: Palette.DarkGrey, textAlign: 'left' },
  toRead: { ...Typography.Small3, color: Palette.DarkBlue, textAlign: 'left' },
  unsent: { ...Typography.Small2, color: Palette.AlertRed, textAlign: 'left' },
  labels: { marginTop: 5 },
  company: { ...Typography.UPPERCASE, fontSize: 10, color: Palette.DarkGrey, marginTop: 5 },
});
