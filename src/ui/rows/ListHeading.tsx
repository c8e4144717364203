/*
 * Draws a small grey section title, marked as a header so that users of screen readers can jump
 * from section to section.
 */
import { StyleSheet, Text } from 'react-native';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';

/** The title of a section in a list. */
export function ListHeading({ text }: { text: string }) {
  return (
    <Text accessibilityRole="header" style={styles.heading}>
      {text}
    </Text>
  );
}

const styles = StyleSheet.create({
  heading: {
    ...Typography.Small3,
    color: Palette.DarkGrey,
    paddingHorizontal: 16,
    paddingTop: 16,
    paddingBottom: 4,
  },
});
