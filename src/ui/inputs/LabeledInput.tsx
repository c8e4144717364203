import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';
import { ValidatedTextInput, type ValidatedTextInputProps } from './ValidatedTextInput';

interface LabeledInputProps extends ValidatedTextInputProps {
  label?: string;
  labelTextStyle?: StyleProp<TextStyle>;
  inputTextStyle?: StyleProp<TextStyle>;
}

/** A text field with its label above it. */
export function LabeledInput({ label = '', labelTextStyle, inputTextStyle, ...field }: LabeledInputProps) {
  return (
    <View style={styles.column}>
      <Text style={[styles.label, labelTextStyle]}>{label}</Text>
      <ValidatedTextInput accessibilityLabel={label} textStyle={inputTextStyle} {...field} />
    </View>
  );
}

const styles = StyleSheet.create({
  column: { backgroundColor: Palette.White },
  label: { ...Typography.Small3, color: Palette.DarkGrey, textAlign: 'left', marginBottom: 4 },
});
