/*
 * Sets a text and a link-like button side by side in a centred row, and shows the button as
 * loading while its action runs.
 */
import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { Button } from '../ui/buttons/Button';
import { Palette } from '../ui/tokens/Palette';
import { TOUCH_SIZE } from '../ui/tokens/sizes';
import { Typography } from '../ui/tokens/Typography';

interface TextWithLinkProps {
  text: string;
  link: string;
  /** What the link has begun still runs. */
  inProgress?: boolean;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
  /**
   * Applies to the text alone; the link keeps its own style.
   */
  textStyle?: StyleProp<TextStyle>;
}

/** Names a trouble, and beside it what helps: "Didn't receive it? Send again". */
export function TextWithLink({ text, link, inProgress, onPress, style, textStyle }: TextWithLinkProps) {
  return (
    <View style={[styles.row, style]}>
      <Text style={[styles.text, textStyle]}>{text}</Text>
      <Button
        title={link}
        loading={inProgress}
        loadingInColor
        onPress={onPress}
        style={styles.link}
        textStyle={styles.linkText}
      />
    </View>
  );
}

/**
 * The row wraps, so a link that finds no room beside the text moves below it, and flexShrink lets
 * a long text break into lines instead of running out of the row. The minimum width keeps a short
 * link easy to hit.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center' },
  text: { ...Typography.MediumSmall2, flexShrink: 1, color: Palette.DarkGrey },
  link: { height: TOUCH_SIZE, minWidth: 90 },
  linkText: { ...Typography.MediumSmall1, color: Palette.Accent },
});
