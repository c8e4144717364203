/*
 * Draws a small label above a selectable value, with room for extra content beside it.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';

interface DetailRowProps {
  label: string;
  value: string | null | undefined;
  /** Shown beside the value. */
  children?: ReactNode;
}

/** A value with its label; nothing without a value. */
export function DetailRow({ label, value, children }: DetailRowProps) {
  // An empty string counts as no value, too, and then the children aren't drawn either.
  return value ? (
    <View style={styles.row}>
      <Text style={styles.label}>{label}</Text>
      <View style={styles.line}>
        <Text style={styles.value} selectable>
          {value}
        </Text>
        {children}
      </View>
    </View>
  ) : null;
}

/**
 * The value takes the width that the children leave, and `minWidth: 0` lets it shrink so that long
 * text doesn't push them out.
 */
const styles = StyleSheet.create({
  row: { marginTop: 20 },
  label: { ...Typography.Small3, color: Palette.DarkGrey, marginBottom: 4, textAlign: 'left' },
  line: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  value: { ...Typography.Regular1, flex: 1, minWidth: 0, textAlign: 'left' },
});
