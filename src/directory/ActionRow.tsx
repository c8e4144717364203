import { StyleSheet, Text, View } from 'react-native';
import { IconAvatar } from '../ui/avatars/IconAvatar';
import { PlatformTouchable } from '../ui/buttons/PlatformTouchable';
import type { Picture } from '../ui/images/Picture';
import { Palette } from '../ui/tokens/Palette';
import { Typography } from '../ui/tokens/Typography';

interface ActionRowProps {
  icon: Picture;
  text: string;
  /** Indents the row by the width of the letters' column, as the rows below. */
  useLetterPadding?: boolean;
  onPress: () => void;
}

/** The row above a list of people with which more can be added. */
export function ActionRow({ icon, text, useLetterPadding = false, onPress }: ActionRowProps) {
  return (
    <PlatformTouchable onPress={onPress}>
      <View style={[styles.row, useLetterPadding && styles.besideLetters]}>
        <IconAvatar
          src={icon}
          size="small"
          randomColor={false}
          style={styles.badge}
          imageStyle={styles.icon}
        />
        <Text style={styles.text} numberOfLines={1}>
          {text}
        </Text>
      </View>
    </PlatformTouchable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16, paddingVertical: 12 },
  besideLetters: { paddingLeft: 68 },
  badge: { marginRight: 16, backgroundColor: Palette.Accent },
  icon: { width: 20, height: 20, tintColor: Palette.White },
  text: { ...Typography.Regular1, flex: 1 },
});
