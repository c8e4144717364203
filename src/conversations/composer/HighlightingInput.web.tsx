import { useState } from 'react';
import { StyleSheet, Text, TextInput, type TextStyle, View } from 'react-native';
import { getMessageParts } from '../../messaging/messages/messageParts';
import { beginAtEnd } from '../../ui/inputs/beginAtEnd';
import { Palette } from '../../ui/tokens/Palette';
import type { HighlightingInputProps } from './HighlightingInput';

/**
 * The browser's field has one style for its whole text. So the mentions are drawn once more, right over themselves,
 * with an outline that makes them bolder but no wider.
 */
export function HighlightingInput({
  text,
  references,
  mentionStyle: _,
  style,
  onFocus,
  ...field
}: HighlightingInputProps) {
  const [scrolled, setScrolled] = useState(0);
  const lastEnd = Math.max(0, ...references.map(({ end }) => end));
  return (
    <View style={styles.box}>
      <TextInput
        multiline
        rows={1}
        {...field}
        value={text}
        onFocus={(event) => {
          beginAtEnd(event);
          onFocus?.(event);
        }}
        onScroll={({ target }) => setScrolled((target as unknown as HTMLElement).scrollTop)}
        style={[style, styles.field]}
      />
      {references.length > 0 && (
        <View style={styles.over} aria-hidden>
          <Text style={[style, styles.copy, { top: -scrolled }]}>
            {getMessageParts(text.slice(0, lastEnd), references).map(({ id, type, value }) => (
              <Text key={id} style={type === 'mention' && styles.mention}>
                {value}
              </Text>
            ))}
          </Text>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { overflow: 'hidden' },
  // The width of a scroll bar would make the field's lines break earlier than the copy's.
  field: { fieldSizing: 'content', scrollbarWidth: 'none' } as TextStyle,
  over: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  copy: { color: 'transparent' },
  mention: { WebkitTextStroke: `0.4px ${Palette.DarkBlue}` } as TextStyle,
});
