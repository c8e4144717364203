/*
 * Draws the readers of one message in one of four forms: a row of avatars, a bare seen or unseen
 * outside groups, one phrase when the whole group has read it, or a list of names. The checks run
 * from top to bottom and the first that fits returns. The avatar and name forms share the
 * shortened list and the state that a tap on its "10+" sets. Nothing sets that state back, so the
 * list stays long until the component is unmounted.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import type { AnyConversation } from '../../messaging/conversations/AnyConversation';
import type { Conversation } from '../../messaging/conversations/Conversation';
import type { ConversationPerson } from '../../people/ConversationPeopleStore';
import { Avatar } from '../../ui/avatars/Avatar';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { readByListMessages } from './texts';

interface ReadByListProps {
  readBy?: readonly ConversationPerson[];
  displayMode?: 'text' | 'avatar';
  conversation: AnyConversation;
  isIncoming?: boolean;
}

const FIRST_READERS = 10;
const OTHERS = `${FIRST_READERS}+`;

/** Who has read a message. More than ten names are shown only on request. */
export const ReadByList = observer(
  ({ readBy = [], displayMode = 'text', conversation, isIncoming = false }: ReadByListProps) => {
    const [displayAllReaders, setDisplayAllReaders] = useState(false);
    const { formatMessage } = useIntl();
    // Ten readers are all shown, without the "10+". With eleven, the first ten and the "10+"
    // appear, and a tap on it makes this false, so that all eleven are drawn.
    const isCut = readBy.length > FIRST_READERS && !displayAllReaders;
    const shown = isCut ? readBy.slice(0, FIRST_READERS) : readBy;
    const showAll = () => setDisplayAllReaders(true);

    if (displayMode === 'avatar') {
      // The label names just the readers whose avatars are drawn, so it grows with them after a
      // tap. An empty first name also falls back to the full name, which ?? would not do.
      const names = shown.map(({ firstName, name }) => firstName || name).join(', ');
      const label = `${formatMessage(readByListMessages.seenBy)} ${names}`;
      return (
        <View style={[styles.avatars, !isIncoming && styles.atTheEnd]}>
          {isCut && (
            <PlatformTouchable onPress={showAll} hitSlop={wider}>
              <Text style={styles.label}>{OTHERS}</Text>
            </PlatformTouchable>
          )}
          <View accessible accessibilityRole="image" accessibilityLabel={label} style={styles.avatars}>
            {shown.map(({ avatar, jid, name }) => (
              <Avatar key={jid} size="extraSmall" text={name} src={avatar} uniqueValue={jid} />
            ))}
          </View>
        </View>
      );
    }
    // Outside a group the number of readers doesn't matter, only whether there is one. This has to
    // return before the next check, which needs a group's list of members.
    if (!conversation.isGroup) {
      const { seen, unseen } = readByListMessages;
      return <Text style={styles.label}>{formatMessage(readBy.length ? seen : unseen)}</Text>;
    }
    if (isReadByEveryone(conversation, readBy)) {
      return <Text style={styles.label}>{formatMessage(readByListMessages.seenByEveryone)}</Text>;
    }
    return (
      <Text style={[styles.names, !isIncoming && styles.namesAtTheEnd]}>
        <Text style={styles.label}>{formatMessage(readByListMessages.seenBy)}</Text>
        {shown.map(({ firstName, name }) => ` ${firstName || name},`)}{' '}
        {isCut && (
          <Text style={styles.label} onPress={showAll}>
            {OTHERS}
          </Text>
        )}
      </Text>
    );
  },
);

/** Readers who have left the group don't count. */
function isReadByEveryone({ usersInGroup }: Conversation, readBy: readonly ConversationPerson[]): boolean {
  // The user is added by hand, so the result is the same whether or not readBy holds them. The
  // test goes from members to readers: with members A, B and the user, and readers A, B and C who
  // has left, it is true, though the numbers differ.
  const readers = new Set([StoreAwareModel.stores.userStore.jid, ...readBy.map(({ jid }) => jid)]);
  return usersInGroup.every(({ jid }) => readers.has(jid));
}

/**
 * Touches up to 12 points outside the small "10+" count as well.
 */
const wider = { top: 12, bottom: 12, left: 12, right: 12 };

const styles = StyleSheet.create({
  avatars: { flexDirection: 'row', flexShrink: 1, flexWrap: 'wrap', alignItems: 'center', gap: 4 },
  atTheEnd: { justifyContent: 'flex-end' },
  names: { ...Typography.ExtraSmall1, color: Palette.DarkGrey, textAlign: 'left' },
  namesAtTheEnd: { textAlign: 'right' },
  label: { ...Typography.ExtraSmall1, color: Palette.Raven },
});
