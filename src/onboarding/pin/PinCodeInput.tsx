/*
 * Shows a PIN as six boxes that act like one field. The parent owns the PIN as a plain string, and
 * each box shows the character at its place. Whatever a box reports goes through onChangeText,
 * which moves the focus, puts the change into the string and hands the whole of it to onChangePIN.
 */
import { type RefObject, useRef, useState } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { browserField } from '../../ui/inputs/browserField';
import { fieldColors } from '../../ui/inputs/fieldColors';
import { keepsFocusOnSubmit } from '../../ui/inputs/keepsFocusOnSubmit';
import type { TextField } from '../../ui/inputs/ValidatedTextInput';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';

export const PIN_LENGTH = 6;

interface PinCodeInputProps {
  pin?: string;
  error?: boolean;
  success?: boolean;
  onChangePIN: (pin: string) => void;
  onSubmit: () => void;
  firstBox?: RefObject<TextField | null>;
}

const PLACES = Array.from({ length: PIN_LENGTH }, (_, place) => place);

/** Takes a PIN, each character in a box of its own. */
export function PinCodeInput({
  pin = '',
  error = false,
  success = false,
  onChangePIN,
  onSubmit,
  firstBox,
}: PinCodeInputProps) {
  const [activeInputIndex, setActiveInputIndex] = useState(0);
  const inputs = useRef<(TextField | null)[]>([]);
  /** A second press on a box can leave it there, where nothing can be deleted. */
  const isCaretBefore = useRef(false);

  const onChangeText = (place: number, typed: string) => {
    const held = pin[place];
    // A character typed before the held one makes the field report both. With '3' in the box, '93'
    // means that 9 replaces 3. When the second character differs from the held one, both are taken
    // as new.
    const isTypedBefore = typed.length === 2 && typed[1] === held && typed[0] !== held;
    const text = isTypedBefore ? typed[0]! : typed;
    // More than one character comes from whoever types faster than the focus moves, and from a suggested PIN.
    const next = Math.min(Math.max(text ? place + text.length : place - 1, 0), PIN_LENGTH - 1);
    // Typing moves on by as many boxes as there are characters, and deleting moves one back. The
    // limits keep the focus within the row: it stays in the first box after a deletion there, and
    // in the last one after typing.
    inputs.current[next]?.focus();
    const characters = [...pin];
    // An empty text removes one character, and those after it move up: '123456' without its third
    // is '12456'. A place beyond the end appends, so the PIN never has gaps: '12' with 9 typed in
    // the fifth box becomes '129'.
    characters.splice(place, text.length || 1, ...text);
    // A long text in a later box can run over the end: '987654' typed into the third box after
    // '12' gives '129876'.
    onChangePIN(characters.join('').slice(0, PIN_LENGTH));
  };

  return (
    <View style={styles.row}>
      {PLACES.map((place) => (
        <TextInput
          key={place}
          ref={(input) => {
            inputs.current[place] = input;
            if (firstBox && place === 0) {
              firstBox.current = input;
            }
          }}
          value={pin[place] ?? ''}
          onChangeText={(text) => onChangeText(place, text)}
          onSelectionChange={({ nativeEvent }) => {
            // The end is what counts, because a character that is selected has its start at 0 too,
            // but can be deleted in the usual way.
            isCaretBefore.current = nativeEvent.selection.end === 0;
          }}
          onKeyPress={({ nativeEvent }) => {
            // With the caret before the character the field has nothing to delete and reports no
            // change, so the deletion is made here. An empty box also has its caret at 0, hence
            // the check for a character.
            if (nativeEvent.key === 'Backspace' && isCaretBefore.current && pin[place]) {
              onChangeText(place, '');
            }
          }}
          onFocus={() => setActiveInputIndex(place)}
          onSubmitEditing={onSubmit}
          {...keepsFocusOnSubmit}
          autoFocus={place === 0}
          selectTextOnFocus
          keyboardType="phone-pad"
          // Where each box asks for it, Android can put the whole code into each of them.
          autoComplete={place === 0 ? 'one-time-code' : 'off'}
          autoCorrect={false}
          returnKeyType={place < PIN_LENGTH - 1 ? 'next' : 'done'}
          accessibilityLabel={`${place + 1} / ${PIN_LENGTH}`}
          {...fieldColors}
          style={[
            styles.box,
            place === activeInputIndex && styles.active,
            error && styles.error,
            success && styles.success,
          ]}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8 },
  box: {
    ...Typography.Heading0,
    ...browserField,
    flex: 1,
    minWidth: 0,
    height: 60,
    padding: 0,
    borderWidth: 1,
    borderRadius: 8,
    borderColor: Palette.MidGrey,
    textAlign: 'center',
  },
  active: { borderColor: Palette.DarkBlue },
  error: { borderColor: Palette.AlertRed },
  success: { borderColor: Palette.Accent, color: Palette.Accent },
});
