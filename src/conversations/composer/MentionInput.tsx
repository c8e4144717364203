/*
 * Binds a MentionInputModel to the field on the screen. Text and references come down from the
 * model, typing goes back through onTextChange, and the field itself is handed to the model, which
 * can then focus it. The model's count of replacements tells the effect when the text was changed
 * other than by typing.
 */
import { observer } from 'mobx-react-lite';
import { useCallback, useEffect } from 'react';
import { StyleSheet, type TextInputProps, type TextStyle, useWindowDimensions } from 'react-native';
import { resetKeyboardInput } from '../../platform/device/keyboardInput';
import { browserField } from '../../ui/inputs/browserField';
import { fieldColors } from '../../ui/inputs/fieldColors';
import type { TextField } from '../../ui/inputs/ValidatedTextInput';
import { HighlightingInput } from './HighlightingInput';
import type { MentionInputModel } from './MentionInputModel';

interface MentionInputProps extends Pick<TextInputProps, 'placeholder' | 'autoFocus' | 'onFocus'> {
  input: MentionInputModel;
  /** With its font size and family. */
  style: TextStyle;
  mentionStyle: TextStyle;
}

/**
 * Only the line grows with the font scale, not the padding. At scale 1, maxHeight is 2 * (22 + 22)
 * = 88; at 1.5 it is 2 * (33 + 22) = 110.
 */
const LINE_HEIGHT = 22;
const PADDING = 11;

/** The field for a text with mentions. It grows to twice its height and scrolls from there on. */
export const MentionInput = observer(({ input, style, ...props }: MentionInputProps) => {
  const { replacements } = input;
  const { fontScale } = useWindowDimensions();
  useEffect(() => {
    // Android's keyboard would go on composing the word that was replaced.
    if (replacements > 0) {
      resetKeyboardInput(input.field);
    }
  }, [input, replacements]);
  // Stays the same function between renders. React would otherwise call the old one with null and
  // the new one with the field at each render.
  const keepField = useCallback(
    (field: TextField | null) => {
      input.field = field;
    },
    [input],
  );

  return (
    <HighlightingInput
      ref={keepField}
      text={input.text}
      references={input.references}
      onChangeText={input.onTextChange}
      {...fieldColors}
      autoCapitalize="sentences"
      accessibilityLabel={props.placeholder}
      style={[style, styles.field, { maxHeight: 2 * (LINE_HEIGHT * fontScale + 2 * PADDING) }]}
      {...props}
    />
  );
});

const styles = StyleSheet.create({
  field: {
    ...browserField,
    lineHeight: LINE_HEIGHT,
    paddingVertical: PADDING,
    paddingHorizontal: 16,
    textAlignVertical: 'top',
  },
});
