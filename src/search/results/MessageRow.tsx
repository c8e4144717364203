/*
 * Draws a found message with the name of its conversation, its sender, time and text, in which the
 * matches stand out. The hit is the raw answer of the search, so its text is obtained by building
 * a Message from it and the conversation. Both the name and the text have a fallback for a
 * conversation that couldn't be loaded. A press leaves the hit in the search store and then
 * navigates to the conversation.
 */
import type { Hit } from 'core-client';
import { observer } from 'mobx-react-lite';
import { useMemo } from 'react';
import type { IntlShape } from 'react-intl';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getFixedDisplayTime } from '../../app/dates/dateHelpers';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { subConversationMessages } from '../../conversations/threads/texts';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import { ConversationKind } from '../../messaging/conversations/conversationKind';
import { Message } from '../../messaging/messages/Message';
import { getMessageTextDesc } from '../../messaging/messages/messageTextDesc';
import { conversationAction } from '../../shell/navigation/navigationActions';
import { Avatar } from '../../ui/avatars/Avatar';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { DateText } from '../../ui/text/DateText';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { senderJidOf } from '../conversationsOfHits';
import type { FoundMessage } from '../SearchResultItem';
import { serializeSearchMessage } from '../serializeSearchMessage';
import { searchResultsMessages } from '../texts';
import { cutAtMatches } from './cutAtMatches';
import { searchRowStyles } from './SearchRow';

/** For the title of a group without a name. */
const NAMED_MEMBERS = 3;

interface MessageRowProps {
  searchData: FoundMessage;
  /** It is highlighted in the message. */
  searchText: string;
}

/** A found message with its conversation, author and time. */
export const MessageRow = observer(({ searchData, searchText }: MessageRowProps) => {
  const { value: hit, conversation } = searchData;
  const intl = useIntl();
  // Looked up in the observed render and kept out of the memo below, as the label search doesn't
  // wait for loadSendersOf and a row may be drawn before its sender is known.
  const sender = senderOf(hit);
  // `||` also passes over a receive time of zero. If neither time is set, the check for a time
  // above zero leaves the date out, instead of showing the start of 1970.
  const time = hit.receive_timestamp || hit.send_timestamp;
  // A Message is built again only for another hit or conversation. A change of the search text
  // just cuts the same text anew.
  const text = useMemo(() => textOf(hit, conversation), [hit, conversation]);
  // The pieces alternate between plain text and match, beginning with plain text. "Call at noon"
  // with "noon" gives "Call at ", "noon" and an empty piece, so place 1 is the highlighted one. A
  // text that starts with a match has an empty piece at place 0, which keeps this order.
  return (
    <PlatformTouchable onPress={() => openMessage(searchData)}>
      <View style={[searchRowStyles.row, styles.row]}>
        <Avatar
          size="small"
          src={sender.avatar}
          text={sender.name}
          status={sender.presenceStatus}
          uniqueValue={sender.jid}
        />
        <View style={styles.texts}>
          <Text style={styles.conversation} numberOfLines={1}>
            {nameOf(conversation, intl).toUpperCase()}
          </Text>
          <View style={styles.line}>
            <Text style={styles.sender} numberOfLines={1}>
              {sender.name}
            </Text>
            {time > 0 && (
              <DateText date={new Date(time)} dateFormatter={getFixedDisplayTime} style={styles.time} />
            )}
          </View>
          <Text style={styles.message}>
            {cutAtMatches(text, searchText).map((piece, place) =>
              place % 2 ? (
                // biome-ignore lint/suspicious/noArrayIndexKey: the pieces have nothing but their place.
                <Text key={place} style={styles.match}>
                  {piece}
                </Text>
              ) : (
                piece
              ),
            )}
          </Text>
        </View>
      </View>
    </PlatformTouchable>
  );
});

/**
 * The row reads the fields of the result directly, so it relies on the store returning an object
 * for a jid it doesn't know yet, too.
 */
function senderOf(hit: Hit) {
  return StoreAwareModel.stores.conversationPeopleStore.getConversationPersonByJid(senderJidOf(hit));
}

/**
 * Takes the title from the kind of conversation. An undefined conversation matches no case and
 * gets the text for an unknown name, as does a conversation of another kind whose name is empty.
 */
function nameOf(conversation: AnyConversation | undefined, { formatMessage }: IntlShape): string {
  switch (conversation?.conversationType) {
    case ConversationKind.ONE_2_ONE:
      return formatMessage(searchResultsMessages.youAndSenderName, { senderName: conversation.name });
    case ConversationKind.GROUP:
      return conversation.getGroupPeopleName(NAMED_MEMBERS);
    case ConversationKind.INTERNAL_NOTE:
      return formatMessage(subConversationMessages.headerNote);
    case ConversationKind.SUB_CONVERSATION:
      return formatMessage(subConversationMessages.headerThread);
    default:
      return conversation?.name || formatMessage(searchResultsMessages.unknownName);
  }
}

/**
 * Message needs the id, jid and type of the conversation, so without one the plain body is shown.
 * Otherwise the text comes from the description of the message, to which its references and data
 * are passed as well.
 */
function textOf(hit: Hit, conversation: AnyConversation | undefined): string {
  if (!conversation) {
    return hit.body ?? '';
  }
  const { id, jid, type } = conversation;
  const { body, channel, references, data } = hit;
  // The ids and the type are taken from the conversation, the content from the hit, whose `remote`
  // becomes the sender.
  const message = Message.deserialize({
    convId: id,
    convJid: jid?.bare,
    convType: type,
    csgId: hit.csg_id,
    from: hit.remote,
    body,
    channel,
    references,
    data,
  });
  return getMessageTextDesc(message) ?? '';
}

/** Opens the conversation at this message. */
function openMessage({ value: hit, conversation }: FoundMessage): void {
  const { globalSearchStore, navigationStore } = StoreAwareModel.stores;
  // Set before the dispatch, so the value is in place by the time the conversation opens. Without
  // a conversation there is nowhere to go, and this is all that the press does.
  globalSearchStore.searchedMessageSelectedByUserMessage = serializeSearchMessage(hit, conversation);
  if (conversation) {
    const messageParams = { archiveId: hit.archive_id };
    navigationStore.dispatch(conversationAction(conversation, { messageParams }));
  }
}

/**
 * The name asks for 130 and is followed by a gap of 16, so the time moves to the next line once it
 * needs more than the line's width minus 146. The name can then grow over the whole line.
 */
const styles = StyleSheet.create({
  row: { alignItems: 'flex-start' },
  texts: { flex: 1, marginLeft: 24 },
  conversation: { ...Typography.ExtraSmall1, color: Palette.DarkGrey, marginBottom: 8, textAlign: 'left' },
  // With large texts the time stands below the name, instead of leaving it no room.
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 16 },
  sender: { ...Typography.Regular1, flexGrow: 1, flexShrink: 1, flexBasis: 130, textAlign: 'left' },
  time: { ...Typography.Small2, color: Palette.DarkGrey },
  message: { ...Typography.Small2, color: Palette.DarkGrey, marginTop: 4, textAlign: 'left' },
  match: Typography.Small2,
});
