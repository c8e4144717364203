import { StyleSheet } from 'react-native';
import { Button } from '../buttons/Button';
import { Palette } from '../tokens/Palette';
import { TOUCH_SIZE } from '../tokens/sizes';
import { Typography } from '../tokens/Typography';

interface HeaderTextButtonProps {
  title: string;
  disabled?: boolean;
  /** A spinner replaces the text, and presses are ignored. */
  loading?: boolean;
  onPress: () => void;
}

/** The button for the screen's main action, at the right of the header. */
export function HeaderTextButton(props: HeaderTextButtonProps) {
  return (
    <Button
      {...props}
      loadingInColor
      truncateText
      extendedHitSlop
      style={styles.button}
      textStyle={styles.text}
    />
  );
}

const styles = StyleSheet.create({
  button: { height: TOUCH_SIZE, minWidth: TOUCH_SIZE, paddingHorizontal: 8 },
  text: { ...Typography.Regular1, color: Palette.Accent },
});
