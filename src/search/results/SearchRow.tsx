/*
 * Lays out a result as a picture with one text beside it. The press handlers go to the touchable
 * as they come, so a row may have a short press, a long press or both. The row style is exported
 * because the message row builds on it.
 */
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { PlatformTouchable, type PlatformTouchableProps } from '../../ui/buttons/PlatformTouchable';
import { Typography } from '../../ui/tokens/Typography';

interface SearchRowProps extends Pick<PlatformTouchableProps, 'onPress' | 'onLongPress'> {
  picture: ReactNode;
  text: string;
  /** A long text wraps, instead of being cut off. */
  isWrapped?: boolean;
}

/** A result with a picture and a name. */
export function SearchRow({ picture, text, isWrapped = false, ...presses }: SearchRowProps) {
  return (
    <PlatformTouchable {...presses}>
      <View style={searchRowStyles.row}>
        <View style={searchRowStyles.picture}>{picture}</View>
        <Text style={styles.text} numberOfLines={isWrapped ? undefined : 1}>
          {text}
        </Text>
      </View>
    </PlatformTouchable>
  );
}

/**
 * The text of a SearchRow starts at 72 whatever the size of its picture: 16 of padding, a column
 * of 40 and a margin of 16. The height is a minimum, so a wrapped name makes the row taller.
 */
export const searchRowStyles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 64,
    paddingHorizontal: 16,
    paddingVertical: 12,
  },
  picture: { width: 40, alignItems: 'center', marginRight: 16 },
});

const styles = StyleSheet.create({ text: { ...Typography.Regular1, flex: 1, textAlign: 'left' } });
