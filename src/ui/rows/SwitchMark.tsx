/*
 * Draws a track with a round thumb that slides between its ends whenever `checked` changes. It
 * keeps no on/off state of its own, only the animated place of the thumb.
 */
import { useEffect, useState } from 'react';
import { Animated, Platform, StyleSheet, View } from 'react-native';
import { Palette } from '../tokens/Palette';

/** The switch of a row. The row around it handles the press. */
export function SwitchMark({ checked, disabled }: { checked: boolean; disabled: boolean }) {
  // Starts where the first `checked` puts it, so a switch that mounts as on doesn't slide there.
  const [place] = useState(() => new Animated.Value(checked ? 1 : 0));
  useEffect(() => {
    Animated.timing(place, {
      toValue: checked ? 1 : 0,
      duration: 150,
      useNativeDriver: Platform.OS !== 'web',
    }).start();
  }, [checked, place]);
  // The track's 48 less 2 of padding on both sides and the thumb's 24 leaves 20 to travel.
  const translateX = place.interpolate({ inputRange: [0, 1], outputRange: [0, 20] });

  return (
    <View style={[styles.track, checked && styles.checked, disabled && styles.disabled]}>
      <Animated.View style={[styles.thumb, { transform: [{ translateX }] }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  track: { width: 48, height: 28, borderRadius: 14, padding: 2, backgroundColor: Palette.Iron },
  checked: { backgroundColor: Palette.Accent },
  disabled: { opacity: 0.5 },
  thumb: {
    width: 24,
    height: 24,
    borderRadius: 12,
    backgroundColor: Palette.White,
    boxShadow: '0px 1px 3px rgba(0, 0, 0, 0.2)',
  },
});
