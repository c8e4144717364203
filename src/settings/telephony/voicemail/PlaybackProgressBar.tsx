/*
 * Draws a bar with a knob from one number and holds no state. The value is used unchecked as a
 * width and an offset, so the caller has to keep it from 0 to 100; at 25 the dark line covers a
 * quarter and the knob begins there.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Palette } from '../../../ui/tokens/Palette';

/** How far a playback has come: `value` percent. */
export const PlaybackProgressBar = memo(({ value }: { value: number }) => (
  <View style={styles.area} role="progressbar" aria-valuenow={value} aria-valuemin={0} aria-valuemax={100}>
    <View style={[styles.line, styles.track]} />
    <View style={[styles.line, styles.played, { width: `${value}%` }]} />
    <View style={[styles.knob, { left: `${value}%` }]} />
  </View>
));

/**
 * The lines and the knob are absolute, so they lie over each other in the order in which they are
 * rendered.
 */
const styles = StyleSheet.create({
  area: { height: 24, width: '100%' },
  line: { position: 'absolute', left: 0, top: 6, height: 3 },
  track: { right: 0, backgroundColor: Palette.AthensGrey },
  played: { backgroundColor: Palette.DarkBlue },
  knob: {
    position: 'absolute',
    top: 0,
    width: 12,
    height: 12,
    borderRadius: 6,
    backgroundColor: Palette.DarkBlue,
  },
});
