/*
 * Draws a round button over the content of its parent, which decides when it is there and gets the
 * press.
 */
import { useIntl } from 'react-intl';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { IconButton } from '../../ui/buttons/IconButton';
import { icon_dialpad } from '../../ui/images/icons';
import { Palette } from '../../ui/tokens/Palette';
import { dialPadButtonNames } from './texts';

interface KeypadButtonProps {
  onPress: () => void;
  /** Where it floats. */
  style: StyleProp<ViewStyle>;
}

/** Floats over a list, and brings the keypad. */
export function KeypadButton({ onPress, style }: KeypadButtonProps) {
  const { formatMessage } = useIntl();
  return (
    <View style={[styles.place, style]}>
      <IconButton
        rounded
        src={icon_dialpad}
        onPress={onPress}
        accessibilityLabel={formatMessage(dialPadButtonNames.keypad)}
        style={styles.button}
      />
    </View>
  );
}

/**
 * Only the distance from the bottom is set here, and the horizontal place is left to the caller.
 * The caller's style comes later in the array, so it wins where both set the same property.
 */
const styles = StyleSheet.create({
  place: { position: 'absolute', bottom: 24 },
  button: { backgroundColor: Palette.White },
});
