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

/** A part of a text that opens an address. */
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
      // An anchor is what the browser's keyboard reaches.
      {...(Platform.OS === 'web' && { href: url })}
    >
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({ link: { color: Palette.Accent, textDecorationLine: 'underline' } });
