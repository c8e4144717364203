import type { ReactNode } from 'react';
import { Platform, type StyleProp, StyleSheet, Text, type TextStyle } from 'react-native';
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
  return (
    <Text
      accessibilityRole="link"
      style={[styles.link, style]}
      onPress={(event) => {
        event.preventDefault();
        onPress(url);
      }}
      onLongPress={onLongPress}
      // With a `href` it can be reached by keyboard in the browser.
      {...(Platform.OS === 'web' && { href: url })}
    >
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({ link: { color: Palette.Accent, textDecorationLine: 'underline' } });
