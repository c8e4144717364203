/*
 * Puts a label over a `ValidatedTextInput` and ties the two together for screen readers; props
 * that aren't about the label go on to the field, which handles validation, focus and the line
 * below.
 */
import { useId } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';
import { ValidatedTextInput, type ValidatedTextInputProps } from './ValidatedTextInput';

interface LabeledInputProps extends ValidatedTextInputProps {
  label?: string;
  labelTextStyle?: StyleProp<TextStyle>;
  /**
   * Becomes the field's `textStyle`. A `textStyle` given directly is spread later and wins.
   */
  inputTextStyle?: StyleProp<TextStyle>;
}

/** A text field with its label above it. */
export function LabeledInput({ label = '', labelTextStyle, inputTextStyle, ...field }: LabeledInputProps) {
  // Differs for each instance, so that several labelled fields on one screen don't point to the
  // same label.
  const labelId = useId();
  return (
    <View style={styles.column}>
      <Text nativeID={labelId} style={[styles.label, labelTextStyle]}>
        {label}
      </Text>
      <ValidatedTextInput
        accessibilityLabel={label}
        // For a filled field, Android's screen reader would otherwise read only the value.
        accessibilityLabelledBy={labelId}
        textStyle={inputTextStyle}
        {...field}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  column: { backgroundColor: Palette.White },
  label: { ...Typography.Small3, color: Palette.DarkGrey, textAlign: 'left', marginBottom: 4 },
});
