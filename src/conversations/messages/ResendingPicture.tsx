/*
 * Lays a progress view over its whole parent, which `TextMessage` uses on the bubble of a message
 * that is being resent.
 */
import { StyleSheet, View } from 'react-native';
import { ProgressView } from '../../ui/images/ProgressView';

/** Covers a message while its sending is retried. */
export function ResendingPicture() {
  return (
    <View style={styles.place}>
      <ProgressView />
    </View>
  );
}

/**
 * With `pointerEvents: 'none'`, taps still reach the message underneath.
 */
const styles = StyleSheet.create({
  place: {
    ...StyleSheet.absoluteFill,
    pointerEvents: 'none',
    alignItems: 'center',
    justifyContent: 'center',
  },
});
