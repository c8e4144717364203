/*
 * Shows a pulsing line for as long as `workInLine` holds a promise. `WorkLine` reads the set as an
 * observer, so the line comes with the first entry and goes with the last. `Pulse` is mounted just
 * for that time, and its animation starts and stops with it.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { Animated, Platform, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { column } from '../screens/column';
import { Palette } from '../tokens/Palette';
import { workInLine } from './work';

/** A line at the top of the screen while something goes on that has no control of its own to show it. */
export const WorkLine = observer(() => {
  const { top } = useSafeAreaInsets();
  return workInLine.size > 0 ? (
    <View role="progressbar" style={[styles.place, { top }]}>
      <Pulse />
    </View>
  ) : null;
});

function Pulse() {
  const [opacity] = useState(() => new Animated.Value(1));
  useEffect(() => {
    const to = (toValue: number) =>
      Animated.timing(opacity, { toValue, duration: 500, useNativeDriver: Platform.OS !== 'web' });
    // Half a second down to 0.3 and half a second back to 1, so a full pulse takes one second.
    const pulse = Animated.loop(Animated.sequence([to(0.3), to(1)]));
    pulse.start();
    // Without this the loop could outlive the line.
    return () => pulse.stop();
  }, [opacity]);
  return <Animated.View style={[styles.line, { opacity }]} />;
}

const styles = StyleSheet.create({
  place: { position: 'absolute', left: 0, right: 0, pointerEvents: 'none' },
  line: { ...column, height: 3, backgroundColor: Palette.Accent },
});
