/*
 * Keeps the typed text in its own state and reports each change through `onTextUpdate`. The clear
 * button and the owner's ref both end in `clearText`, which empties the state and reports through
 * `onTextClear` alone. The keyboard is reset afterwards in an effect, when the empty text has
 * already been rendered.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { useIntl } from 'react-intl';
import {
  Platform,
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { resetKeyboardInput } from '../../platform/device/keyboardInput';
import { IconButton } from '../buttons/IconButton';
import { icon_close_small, icon_search } from '../images/icons';
import { PictureView } from '../images/Picture';
import { texts } from '../texts';
import { Palette } from '../tokens/Palette';
import { TOUCH_SIZE } from '../tokens/sizes';
import { Typography } from '../tokens/Typography';
import { browserField } from './browserField';
import { fieldColors } from './fieldColors';
import type { TextField } from './ValidatedTextInput';

interface SearchInputProps extends Omit<TextInputProps, 'style' | 'ref'> {
  onTextUpdate: (text: string) => void;
  /** If given, the field has a button that clears it. */
  onTextClear?: () => void;
  displaySearchIcon?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  style?: StyleProp<TextStyle>;
  /**
   * Gives the owner `clearText` only; the TextInput itself stays private.
   */
  ref?: Ref<{ clearText(): void }>;
}

/** The search field at the top of lists. */
export function SearchInput({
  onTextUpdate,
  onTextClear,
  displaySearchIcon = false,
  containerStyle,
  style,
  ref,
  ...input
}: SearchInputProps) {
  const { formatMessage } = useIntl();
  const field = useRef<TextField>(null);
  const [text, setText] = useState('');
  // Counts clearings, because the text alone doesn't tell them apart from deleting the last letter
  // by hand, which leaves the keyboard as it is. The effect below also runs when the component
  // mounts, and 0 keeps it from acting then.
  const [clearings, setClearings] = useState(0);

  const clearText = () => {
    setText('');
    setClearings((count) => count + 1);
    // The ref can clear the field even if there is no `onTextClear`, and so no button.
    onTextClear?.();
  };
  // Without a dependency list the handle is renewed with each render, so that the ref calls the
  // latest `onTextClear`.
  useImperativeHandle(ref, () => ({ clearText }));
  useEffect(() => {
    // Android's keyboard would go on with suggestions for the old text.
    if (clearings > 0 && field.current) {
      resetKeyboardInput(field.current);
    }
  }, [clearings]);

  return (
    <View style={[styles.box, containerStyle]}>
      {displaySearchIcon && <PictureView src={icon_search} style={styles.searchIcon} />}
      <TextInput
        ref={field}
        {...fieldColors}
        autoCorrect={false}
        autoCapitalize="sentences"
        returnKeyType="search"
        accessibilityLabel={input.placeholder}
        value={text}
        onChangeText={(changed) => {
          // The input is controlled: without this update it would go back to the old text after
          // each key.
          setText(changed);
          onTextUpdate(changed);
        }}
        {...input}
        style={[styles.text, style]}
      />
      {text !== '' && onTextClear && (
        <IconButton
          src={icon_close_small}
          onPress={() => {
            clearText();
            if (Platform.OS === 'web') {
              // The pressed button had the focus, and has disappeared.
              field.current?.focus();
            }
          }}
          accessibilityLabel={formatMessage(texts.clear)}
          imageStyle={styles.clearIcon}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  searchIcon: { width: 24, height: 24, marginRight: 8, tintColor: Palette.DarkGrey },
  text: { ...Typography.Heading2, ...browserField, flex: 1, minWidth: 0, minHeight: TOUCH_SIZE, padding: 0 },
  clearIcon: { width: 16, height: 16, tintColor: Palette.DarkGrey },
});
