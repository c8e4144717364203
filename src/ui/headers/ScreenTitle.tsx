import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { useScreenTitle } from '../focus/useScreenTitle';
import { Palette } from '../tokens/Palette';
import { PAGE_MARGIN } from '../tokens/sizes';
import { Typography } from '../tokens/Typography';

interface ScreenTitleProps {
  title: string;
  subtitle?: string;
  smallerTitleSize?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The large title below a screen's header. Its position is fixed here, so that it is the same on all screens. */
export function ScreenTitle({ title, subtitle = '', smallerTitleSize = false, style }: ScreenTitleProps) {
  return (
    <View style={[styles.place, style]}>
      <Text
        ref={useScreenTitle(title)}
        accessibilityRole="header"
        // It is large already: longer words would no longer fit into a line.
        maxFontSizeMultiplier={1.5}
        style={smallerTitleSize ? styles.smallerTitle : styles.title}
      >
        {keepTogether(title)}
      </Text>
      {subtitle !== '' && <Text style={styles.subtitle}>{subtitle}</Text>}
    </View>
  );
}

/** A line must not break after the "e-" of "e-mail". */
const keepTogether = (title: string) => title.replace(/\be-/gi, '$&\u2060');

const styles = StyleSheet.create({
  place: { padding: PAGE_MARGIN },
  title: { ...Typography.Heading0, textAlign: 'left' },
  smallerTitle: { ...Typography.Heading4, textAlign: 'left' },
  subtitle: { ...Typography.Regular1, color: Palette.DarkGrey, marginTop: 4, textAlign: 'left' },
});
