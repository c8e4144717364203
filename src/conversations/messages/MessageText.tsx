import { useMemo } from 'react';
import { type StyleProp, Text, type TextStyle } from 'react-native';
import type { MessageReference } from '../../messaging/messages/MessageReference';
import { getMessageParts } from '../../messaging/messages/messageParts';
import { LinkedParts } from '../../ui/text/LinkedText';

interface MessageTextProps {
  content: string;
  references?: readonly MessageReference[];
  mentionStyle: StyleProp<TextStyle>;
  /** Links are underlined; without a colour of their own they have the kit's. */
  linkStyle?: StyleProp<TextStyle>;
  onLinkLongPress?: () => void;
}

/** The text of a message with its mentions and links. It is used inside a text. */
export function MessageText({ content, references, mentionStyle, ...links }: MessageTextProps) {
  const parts = useMemo(() => getMessageParts(content, references), [content, references]);
  return parts.map(({ id, type, value }) =>
    type === 'mention' ? (
      <Text key={id} style={mentionStyle}>
        {value}
      </Text>
    ) : (
      <LinkedParts key={id} {...links}>
        {value}
      </LinkedParts>
    ),
  );
}
