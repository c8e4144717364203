/*
 * Draws an icon and a text in a row that acts as a single button, with the press handler and the
 * accessibility label on the touchable around them.
 */
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { IconButton } from '../buttons/IconButton';
import { PlatformTouchable } from '../buttons/PlatformTouchable';
import { icon_search } from '../images/icons';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';

interface HeaderSearchButtonProps {
  text?: string;
  onPress?: () => void;
  containerStyle?: StyleProp<ViewStyle>;
}

/** Replaces a header's title, and opens the search. */
export function HeaderSearchButton({ text = '', onPress, containerStyle }: HeaderSearchButtonProps) {
  // The IconButton gets no onPress, because the press belongs to the whole row. The caller's
  // containerStyle comes after the row style, so it wins where both set the same property.
  return (
    <PlatformTouchable onPress={onPress} accessibilityLabel={text}>
      <View style={[styles.row, containerStyle]}>
        <IconButton src={icon_search} imageStyle={styles.icon} />
        <Text style={styles.text}>{text}</Text>
      </View>
    </PlatformTouchable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  icon: { width: 24, height: 24, tintColor: Palette.DarkGrey },
  text: { ...Typography.Small1, color: Palette.DarkGrey },
});
