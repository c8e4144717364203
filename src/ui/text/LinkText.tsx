/*
 * Draws text that hands its address to `onPress` when tapped, provided that `useTap` lets the tap
 * through.
 */
import type { ReactNode } from 'react';
import { Platform, type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
import { useTap } from '../taps/useTap';
import { Palette } from '../tokens/Palette';

interface LinkTextProps {
  url: string;
  onPress: (url: string) => void;
  onLongPress?: () => void;
  style?: StyleProp<TextStyle>;
  children: ReactNode;
}

/** A link within a text. */
export function LinkText({ url, onPress, onLongPress, style, children }: LinkTextProps) {
  const taps = useTap({ onPress: () => onPress(url), onLongPress });
  return (
    <Text
      accessibilityRole="link"
      style={[styles.link, style]}
      onPress={(event) => {
        // Comes first, so that it also holds for a tap that `useTap` drops: otherwise the browser
        // would follow the `href` by itself, beside the handler or instead of it.
        event.preventDefault();
        taps.onPress?.(event);
      }}
      onLongPress={taps.onLongPress}
      // With a `href` it can be reached by keyboard in the browser.
      {...(Platform.OS === 'web' && { href: url })}
    >
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({ link: { color: Palette.Accent, textDecorationLine: 'underline' } });
