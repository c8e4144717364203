import { StyleSheet, Text, View } from 'react-native';
import { ProgressView } from '../images/ProgressView';
import { Palette } from '../tokens/Palette';
import { Typography } from '../tokens/Typography';

/** Stands where a list has no rows: says so, or without a text that they are on their way. */
export function ListPlaceholder({ text }: { text?: string }) {
  return (
    <View style={styles.middle}>{text ? <Text style={styles.text}>{text}</Text> : <ProgressView />}</View>
  );
}

const styles = StyleSheet.create({
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 16 },
  text: { ...Typography.Regular2, color: Palette.DarkGrey, textAlign: 'center' },
});
