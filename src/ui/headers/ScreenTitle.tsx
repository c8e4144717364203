import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Palette } from '../tokens/Palette';
import { PAGE_MARGIN } from '../tokens/sizes';
import { Typography } from '../tokens/Typography';

interface ScreenTitleProps {
  title: string;
  subtitle?: string;
  smallerTitleSize?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The large title below a screen's header. It keeps its own distances, so that it never jumps between two screens. */
export function ScreenTitle({ title, subtitle = '', smallerTitleSize = false, style }: ScreenTitleProps) {
  return (
    <View style={[styles.place, style]}>
      <Text
        accessibilityRole="header"
        // Large as it is, its longer words would break.
        maxFontSizeMultiplier={1.5}
        style={smallerTitleSize ? styles.smallerTitle : styles.title}
      >
        {keepTogether(title)}
      </Text>
      {subtitle !== '' && <Text style={styles.subtitle}>{subtitle}</Text>}
    </View>
  );
}

/** Else a line could end with "e-", and the next begin with "mail". */
const keepTogether = (title: string) => title.replace(/\be-/gi, '$&\u2060');

const styles = StyleSheet.create({
  place: { padding: PAGE_MARGIN },
  title: { ...Typography.Heading0, textAlign: 'left' },
  smallerTitle: { ...Typography.Heading4, textAlign: 'left' },
  subtitle: { ...Typography.Regular1, color: Palette.DarkGrey, marginTop: 4, textAlign: 'left' },
});
