import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';

interface ScreenTitleProps {
  title: string;
  subtitle?: string;
  smallerTitleSize?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The large title at the top of a form. */
export function ScreenTitle({ title, subtitle = '', smallerTitleSize = false, style }: ScreenTitleProps) {
  return (
    <View style={style}>
      <Text accessibilityRole="header" style={smallerTitleSize ? Typography.Heading4 : Typography.Heading0}>
        {title}
      </Text>
      {subtitle !== '' && <Text style={styles.subtitle}>{subtitle}</Text>}
    </View>
  );
}

const styles = StyleSheet.create({
  subtitle: { ...Typography.Regular1, color: Palette.DarkGrey, marginTop: 4 },
});
