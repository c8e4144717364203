import { StyleSheet, Text, View } from 'react-native';
import { ProgressView } from '../images/ProgressView';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';

/** Replaces an empty list: with a text, or without one with a spinner. */
export function ListPlaceholder({ text }: { text?: string }) {
  return (
    <View style={styles.middle}>{text ? <Text style={styles.text}>{text}</Text> : <ProgressView />}</View>
  );
}

const styles = StyleSheet.create({
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 16 },
  text: { ...Typography.Regular2, color: Palette.DarkGrey, textAlign: 'center' },
});
