import { StyleSheet, Text, View } from 'react-native';
import { icon_progress_color } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';

/** Stands where a list has no rows: says so, or without a text that they are on their way. */
export function ListPlaceholder({ text }: { text?: string }) {
  return (
    <View style={styles.middle}>
      {text ? (
        <Text style={styles.text}>{text}</Text>
      ) : (
        <PictureView src={icon_progress_color} style={styles.progress} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 16 },
  progress: { width: 26, height: 26 },
  text: { ...Typography.Regular2, color: Palette.DarkGrey, textAlign: 'center' },
});
