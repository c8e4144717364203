/*
 * Draws the phone icon for call rows: white on a small disc when a colour is given, bare and dark
 * blue otherwise.
 */
import { StyleSheet } from 'react-native';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { icon_phone } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';

/** On a disc where pressing it calls. */
export const CallIcon = ({ color }: { color?: string }) =>
  color ? (
    <IconAvatar
      src={icon_phone}
      size="small"
      randomColor={false}
      style={{ backgroundColor: color }}
      imageStyle={styles.white}
    />
  ) : (
    <PictureView src={icon_phone} style={styles.bare} />
  );

/**
 * The bare icon gets a margin of 8 on both sides, so it takes 16 more than its own width.
 */
const styles = StyleSheet.create({
  white: { tintColor: Palette.White },
  bare: { marginHorizontal: 8, tintColor: Palette.DarkBlue },
});
