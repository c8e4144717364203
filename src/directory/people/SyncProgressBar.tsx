import { StyleSheet, Text, View } from 'react-native';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';

interface SyncProgressBarProps {
  /** In per cent. */
  value: number;
  /** An error that replaces the progress. */
  errorText?: string;
}

/** The progress of uploading the phone's contacts. */
export function SyncProgressBar({ value, errorText = '' }: SyncProgressBarProps) {
  return (
    <View role="progressbar" aria-valuenow={value} style={styles.track}>
      <View style={[styles.fill, { width: `${value}%` }, errorText !== '' && styles.failed]} />
      <Text style={styles.text}>{errorText || `${value}%`}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  track: {
    height: 24,
    borderRadius: 6,
    overflow: 'hidden',
    justifyContent: 'center',
    backgroundColor: Palette.DarkGrey,
  },
  fill: { position: 'absolute', left: 0, top: 0, bottom: 0, backgroundColor: Palette.Accent },
  failed: { width: '100%', backgroundColor: Palette.AlertRed },
  text: { ...Typography.UPPERCASE, color: Palette.White, textAlign: 'center' },
});
