/*
 * Wraps a TextInput with a line below it, whose colour follows `hasFocus` and `valid`. With
 * `onClick` the same box is put into a touchable, and the input inside only displays the value.
 * Props reach the input in a fixed order: defaults first, then the caller's, then those that the
 * component needs for itself, such as the focus handlers. Whether a value is valid is decided by
 * the form, not here.
 */
import { type ComponentRef, type Ref, type RefObject, useState } from 'react';
import { useIntl } from 'react-intl';
import {
  type BlurEvent,
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { PlatformTouchable } from '../buttons/PlatformTouchable';
import { icon_caret, icon_check } from '../images/icons';
import { PictureView } from '../images/Picture';
import { useKeptInSight } from '../screens/keptInSight';
import { texts } from '../texts';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';
import { browserField } from './browserField';
import { fieldColors } from './fieldColors';
import { keepsFocusOnSubmit } from './keepsFocusOnSubmit';

export type TextField = ComponentRef<typeof TextInput>;

export interface ValidatedTextInputProps
  extends Omit<TextInputProps, 'style' | 'editable' | 'onFocus' | 'ref'> {
  /** Whether the form accepts the value. */
  valid: boolean;
  /**
   * Stops typing only: a field with `onClick` can still be pressed.
   */
  disabled?: boolean;
  /** Shows a check mark at the end of the field. */
  displayImage?: boolean;
  /** Makes the whole field a button, for a value that is selected on another screen. */
  onClick?: () => void;
  /** The return key moves the focus to this field, and the keyboard stays. */
  nextField?: RefObject<TextField | null>;
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  ref?: Ref<TextField>;
}

/** A one-line text field. The line below it shows whether it has the focus or an invalid value. */
export function ValidatedTextInput({
  valid,
  disabled = false,
  displayImage = false,
  onClick,
  onBlur,
  nextField,
  containerStyle,
  textStyle,
  ...field
}: ValidatedTextInputProps) {
  const { formatMessage } = useIntl();
  // Follows the input's own events. `onFocus` is left out of the props type, since the handler
  // below would replace it.
  const [hasFocus, setHasFocus] = useState(false);
  // The placeholder names a field that has no label, both for the input and for the button around
  // it.
  const name = field.accessibilityLabel ?? field.placeholder;

  // With `onClick` the row ignores touches, so that they reach the touchable around it, and the
  // input leaves the tab order. Otherwise one field would be two targets.
  const box = (
    <View ref={useKeptInSight(hasFocus)} style={containerStyle}>
      <View style={styles.row} pointerEvents={onClick ? 'none' : 'auto'}>
        <TextInput
          {...fieldColors}
          autoCorrect={false}
          accessibilityLabel={name}
          {...(onClick && { tabIndex: -1 })}
          {...(!valid && { 'aria-invalid': true, accessibilityHint: formatMessage(texts.invalid) })}
          {...(nextField && {
            // Stands before the caller's props, so a form's own `onSubmitEditing` replaces the
            // move to the next field.
            onSubmitEditing: () => nextField.current?.focus(),
            submitBehavior: 'submit',
            returnKeyType: 'next',
          })}
          {...field}
          {...((nextField || field.submitBehavior === 'submit') && keepsFocusOnSubmit)}
          onFocus={() => setHasFocus(true)}
          onBlur={(event: BlurEvent) => {
            setHasFocus(false);
            // Since `onBlur` was taken out of `field`, the caller hears of it only through this
            // call.
            onBlur?.(event);
          }}
          editable={!disabled}
          style={[styles.text, (displayImage || onClick) && styles.besidePicture, textStyle]}
        />
        {displayImage && <PictureView src={icon_check} style={styles.check} />}
        {onClick && <PictureView src={icon_caret} style={styles.caret} />}
      </View>
      <View style={[styles.underline, hasFocus && styles.focused, !valid && styles.invalid]} />
    </View>
  );

  // Name and value become one label, such as "Country, Sweden". An empty or missing part is
  // dropped along with its comma.
  return onClick ? (
    <PlatformTouchable onPress={onClick} accessibilityLabel={[name, field.value].filter(Boolean).join(', ')}>
      {box}
    </PlatformTouchable>
  ) : (
    box
  );
}

/**
 * `besidePicture` keeps long text off the icons: the caret takes 12 + 16 = 28 of the 36, the check
 * mark 20. In the line, `invalid` is applied after `focused`, so the error colour also shows
 * during typing.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  text: {
    ...Typography.Regular1,
    ...browserField,
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    paddingHorizontal: 0,
    paddingTop: 4,
    paddingBottom: 4,
    textAlign: 'left',
  },
  besidePicture: { paddingRight: 36 },
  check: { position: 'absolute', right: 0, width: 20, height: 20, tintColor: Palette.Accent },
  caret: { position: 'absolute', right: 12, width: 16, height: 16, tintColor: Palette.DarkGrey },
  underline: { height: 1, backgroundColor: Palette.Geyser },
  focused: { backgroundColor: Palette.DarkBlue },
  invalid: { backgroundColor: Palette.AlertRed },
});
