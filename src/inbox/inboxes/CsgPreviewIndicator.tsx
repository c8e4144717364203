/*
 * Shows who is looking at a conversation: a small avatar for each person in peoplePreviewing, then
 * the typing dots. As an observer it appears and disappears with changes of that list.
 */
import { observer } from 'mobx-react-lite';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { TypingDots } from '../../conversations/conversation/TypingIndicator';
import type { CsgConversation } from '../../messaging/conversations/CsgConversation';
import { Avatar } from '../../ui/avatars/Avatar';

interface CsgPreviewIndicatorProps {
  conversation: CsgConversation;
  /** Style of the placeholder while nobody looks at the conversation. */
  emptyViewStyle?: StyleProp<ViewStyle>;
}

/** The teammates who have an unassigned conversation open. */
export const CsgPreviewIndicator = observer(({ conversation, emptyViewStyle }: CsgPreviewIndicatorProps) => {
  // The jid serves as React key and as the avatar's uniqueValue, so a person may occur only once
  // in this list.
  const { peoplePreviewing } = conversation;
  if (!peoplePreviewing.length) {
    // A view rather than null lets the caller reserve room through emptyViewStyle; without a style
    // it has no height.
    return <View style={emptyViewStyle} />;
  }
  return (
    <View style={styles.row}>
      {peoplePreviewing.map(({ avatar, jid, name }) => (
        <Avatar key={jid} size="superSmall" text={name} src={avatar} uniqueValue={jid} />
      ))}
      <TypingDots />
    </View>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 8 },
});
