import { memo, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { Typography } from '../../ui/tokens/Typography';
import { ACTION_BUTTON_HEIGHT, ACTION_BUTTON_PADDING_HORIZONTAL, ACTION_BUTTON_WIDTH } from './callStyles';

interface CallActionButtonProps {
  /** Empty for a spacer. */
  text: string;
  image?: ReactNode;
  onPress?: () => void;
  /** Of a button that turns something on and off. */
  checked?: boolean;
  textStyle?: StyleProp<TextStyle>;
  style?: StyleProp<ViewStyle>;
}

/** With larger texts the buttons of a call would no longer fit on the screen. */
const LARGEST_SCALE = 1.5;

/** A picture and what it stands for, one of several in a row. */
export const CallActionButton = memo((props: CallActionButtonProps) => {
  const { text, image, onPress, checked, textStyle, style } = props;
  const button = (
    <View style={[styles.button, style]}>
      {image}
      <Text style={[styles.text, textStyle]} maxFontSizeMultiplier={LARGEST_SCALE}>
        {text}
      </Text>
    </View>
  );
  return onPress ? (
    <PlatformTouchable
      onPress={onPress}
      {...(checked !== undefined && { accessibilityRole: 'switch', 'aria-checked': checked })}
    >
      {button}
    </PlatformTouchable>
  ) : (
    button
  );
});

const styles = StyleSheet.create({
  button: {
    width: ACTION_BUTTON_WIDTH,
    minHeight: ACTION_BUTTON_HEIGHT,
    alignItems: 'center',
    gap: 16,
    // The pictures of a row stand side by side, however long the texts are.
    paddingTop: 16,
    paddingBottom: 8,
    paddingHorizontal: ACTION_BUTTON_PADDING_HORIZONTAL,
  },
  text: { ...Typography.ExtraSmall1, fontSize: 12, textAlign: 'center' },
});
