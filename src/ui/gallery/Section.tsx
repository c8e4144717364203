/*
 * Lays out the galleries' samples: Section stacks a title and its children, and States, placed
 * inside it, sets small samples side by side.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';

/** One component with all its states. */
export function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <View style={styles.section}>
      <Text style={styles.title}>{title}</Text>
      {children}
    </View>
  );
}

/** States in one row. */
export function States({ children }: { children: ReactNode }) {
  return <View style={styles.states}>{children}</View>;
}

/**
 * The gap of 12 spaces the children, so samples need no margins of their own. In a States row,
 * flexWrap moves what doesn't fit to the next line.
 */
const styles = StyleSheet.create({
  section: { gap: 12, paddingVertical: 24, borderTopWidth: 1, borderTopColor: Palette.MidGrey },
  title: { ...Typography.Small3, color: Palette.Raven },
  states: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 12 },
});
