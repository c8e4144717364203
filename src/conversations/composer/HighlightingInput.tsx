import type { Ref } from 'react';
import { type StyleProp, Text, TextInput, type TextInputProps, type TextStyle } from 'react-native';
import type { MessageReference } from '../../messaging/messages/MessageReference';
import { getMessageParts } from '../../messaging/messages/messageParts';
import type { TextField } from '../../ui/inputs/ValidatedTextInput';

export interface HighlightingInputProps extends Omit<TextInputProps, 'value' | 'style' | 'ref'> {
  text: string;
  references: readonly MessageReference[];
  style: StyleProp<TextStyle>;
  mentionStyle: StyleProp<TextStyle>;
  ref: Ref<TextField>;
}

/** A text field of several lines that highlights mentions. */
export function HighlightingInput({ text, references, mentionStyle, ...field }: HighlightingInputProps) {
  if (references.length === 0) {
    return <TextInput multiline {...field} value={text} />;
  }
  return (
    <TextInput multiline {...field}>
      {getMessageParts(text, references).map(({ type, value }, place) => (
        // The key stays the same while the user types in this part.
        // biome-ignore lint/suspicious/noArrayIndexKey: parts have no other lasting name
        <Text key={place} style={type === 'mention' && mentionStyle}>
          {value}
        </Text>
      ))}
    </TextInput>
  );
}
