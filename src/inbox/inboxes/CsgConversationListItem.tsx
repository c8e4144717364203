/*
 * Draws one row for a customer's conversation: avatar, name, date or call, a line of message text,
 * the channel with the team, and whoever is looking at it. The row is a MobX observer, so it
 * redraws when something it has read from the conversation or the call changes. A tap opens the
 * conversation. A long press goes to showOptions, which offers pinning and the labels in an action
 * sheet.
 */
import { observer } from 'mobx-react-lite';
import { type IntlShape, useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayDate } from '../../app/dates/dateHelpers';
import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import { intl } from '../../app/language/intl';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { CallIndicator } from '../../conversations/list/CallIndicator';
import { ConversationLabelDots } from '../../conversations/list/ConversationLabelDots';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { ConversationChannel } from '../../messaging/conversations/conversationChannel';
import { getMessageTextDesc } from '../../messaging/messages/messageTextDesc';
import type { ScreenNavigation } from '../../shell/navigation/ScreenNavigation';
import { ConversationAvatar } from '../../ui/avatars/ConversationAvatar';
import { nameWithPresence } from '../../ui/avatars/presenceText';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { icon_pin } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { DateText } from '../../ui/text/DateText';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { CsgPreviewIndicator } from './CsgPreviewIndicator';
import { csgInboxMessages } from './texts';

interface CsgConversationListItemProps {
  conversation: CsgConversation;
  /**
   * Serves two targets: the conversation itself on a tap, and its labels from the action sheet.
   */
  navigate: ScreenNavigation['navigate'];
}

/** A customer's conversation in a list: with its first message while it is unassigned, and its last one afterwards. */
export const CsgConversationListItem = observer(
  ({ conversation, navigate }: CsgConversationListItemProps) => {
    // Not the same as the imported intl. Hooks work only during rendering, so showOptions, which
    // runs on a long press, has to use the imported one.
    const intlOfApp = useIntl();
    const { createdAt, firstMessage, isPinned, isUnassigned, isUnread, lastRegularMessage, name } =
      conversation;
    // Either message can be missing. The text line is then empty, and the date falls back to
    // createdAt, or to undefined if that is missing as well.
    const message = isUnassigned ? firstMessage : lastRegularMessage;
    // A call that should be rendered on lists takes the place of the date and shows its duration.
    // Without a call, the optional chaining below leads to the date.
    const call = StoreAwareModel.stores.callsStore.getCallByConversation(conversation);
    // Shared by the date and the message text, so both change font and colour together once the
    // conversation is read.
    const lineLook = isUnread ? styles.toRead : styles.read;

    return (
      <PlatformTouchable
        onPress={() => navigate('CSGConversation', { csgConversation: conversation })}
        onLongPress={() => showOptions(conversation, navigate)}
      >
        <View style={styles.row}>
          {isPinned && <PictureView src={icon_pin} style={styles.pin} />}
          <ConversationAvatar conversation={conversation} size="small" status={conversation.presenceStatus} />
          <View style={styles.texts}>
            <View style={styles.line}>
              <Text
                style={[styles.name, isUnread && Typography.Regular3]}
                numberOfLines={1}
                accessibilityLabel={nameWithPresence(
                  isUnread ? intlOfApp.formatMessage(commonMessages.unread, { name }) : name,
                  conversation.presenceStatus,
                )}
              >
                {name}
              </Text>
              {call?.shouldRenderOnLists ? (
                <CallIndicator call={call} showsDuration />
              ) : (
                <DateText
                  date={message?.timestamp ?? (createdAt ? new Date(createdAt) : undefined)}
                  dateFormatter={getDisplayDate}
                  style={[styles.date, lineLook]}
                />
              )}
            </View>
            <Text style={lineLook} numberOfLines={1}>
              {message ? getMessageTextDesc(message) : ''}
            </Text>
            <View style={styles.channelLine}>
              <Text style={styles.channel} numberOfLines={1}>
                {getChannelLine(conversation, intlOfApp)}
              </Text>
              <ConversationLabelDots selectedLabelTypes={conversation.selectedLabelTypes} />
            </View>
            <CsgPreviewIndicator conversation={conversation} />
          </View>
        </View>
      </PlatformTouchable>
    );
  },
);

/**
 * Yields, for example, "CHAT TO SALES" for a chat with a team named Sales. Only chat has a
 * translated word here; other channels go in with their raw value. A missing channel or team
 * becomes an empty string, because the message has a placeholder for both.
 */
function getChannelLine({ channel, csg }: CsgConversation, { formatMessage }: IntlShape): string {
  const isChat = channel === ConversationChannel.CHAT;
  const line = formatMessage(csgInboxMessages.itemCsgChannelDescription, {
    channel: isChat ? formatMessage(csgInboxMessages.itemChannelChat) : (channel ?? ''),
    csg: csg?.name ?? '',
  });
  // Upper-casing comes after formatting, so the translated words, the raw channel value and the
  // team's name all get the same look.
  return line.toUpperCase();
}

/**
 * Builds the sheet from the state at the moment of the long press. The wording is fixed by then:
 * if the conversation gets pinned elsewhere while the sheet is open, the entry still reads as
 * before.
 */
function showOptions(conversation: CsgConversation, navigate: ScreenNavigation['navigate']): void {
  const { actionPin, actionUnpin } = csgInboxMessages;
  const { navigationStore } = StoreAwareModel.stores;
  showActionSheet([
    {
      text: intl.formatMessage(conversation.isPinned ? actionUnpin : actionPin),
      // Nobody awaits this promise, so a failure has to be caught here; it would otherwise end as
      // an unhandled rejection.
      callback: () => conversation.togglePin().catch((error) => handleApiError({ error })),
    },
    { text: intl.formatMessage(commonMessages.cancel), cancel: true },
    {
      text: intl.formatMessage(commonMessages.labelsOption),
      // Unlike the conversation screen, which receives the conversation object, the labels screen
      // gets the parameters that navigationStore derives from it.
      callback: () => navigate('Labels', navigationStore.mapConversationParams(conversation)),
    },
  ]);
}

/**
 * The pin is positioned absolutely, so pinned and unpinned rows stay aligned: it starts at 2, is
 * 12 wide and ends at 14, inside the 16 of padding before the avatar. The name may shrink and the
 * date may not, so a long name is cut off while the date stays whole.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 16, padding: 16 },
  pin: { position: 'absolute', left: 2, top: 30, width: 12, height: 12, tintColor: Palette.DarkGrey },
  texts: { flex: 1 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 16 },
  name: { ...Typography.Regular1, flexShrink: 1, textAlign: 'left' },
  read: { ...Typography.Small2, color: Palette.DarkGrey, textAlign: 'left' },
  toRead: { ...Typography.Small3, color: Palette.DarkBlue, textAlign: 'left' },
  date: { flexShrink: 0 },
  channelLine: { flexDirection: 'row', alignItems: 'center', marginTop: 4 },
  channel: { ...Typography.UPPERCASE, fontSize: 10, color: Palette.DarkGrey, flexShrink: 1 },
});
