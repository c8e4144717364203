import { observer } from 'mobx-react-lite';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { PHONE_AVATAR_SRC, PRESENCE_STATUS, type PresenceStatus } from '../../app/appConstants';
import { icon_phone } from '../images/icons';
import { PictureView } from '../images/Picture';
import { Palette } from '../tokens/Palette';
import type { SizeName } from '../tokens/sizes';
import { Typography } from '../tokens/Typography';
import { AvatarPicture } from './AvatarPicture';
import { avatarDiameters } from './avatarSizes';
import { presenceText } from './presenceText';
import { useRandomColor } from './randomColors';
import { useAvatarPicture } from './useAvatarPicture';

const DOT_SIZE = 13;

interface AvatarProps {
  /** An avatar id, an inline picture ("data:..."), or `PHONE_AVATAR_SRC`. */
  src?: string | null;
  /** Fallback without a picture: its first letter is shown. */
  text?: string;
  /** For a customer the first two letters are shown. */
  isCsg?: boolean;
  size?: SizeName;
  status?: PresenceStatus;
  /** False where nothing else tells screen readers the status. */
  'aria-hidden'?: boolean;
  withBorder?: boolean;
  style?: StyleProp<ViewStyle>;
  /** Its digits determine the colour behind the letter. Fallback: `src`. */
  uniqueValue?: string | null;
}

/** A person's round picture. Fallback: the first letter of the name. */
export const Avatar = observer(
  ({
    src,
    text = '',
    isCsg = false,
    size = 'medium',
    status = PRESENCE_STATUS.UNAVAILABLE,
    'aria-hidden': isHidden = true,
    withBorder = false,
    style,
    uniqueValue,
  }: AvatarProps) => {
    const isPhone = src === PHONE_AVATAR_SRC;
    const { source, isShown, identity, onError } = useAvatarPicture(src);
    const label = isShown ? '' : isCsg ? firstCharacters(text, 2) : firstCharacter(text);
    const color = useRandomColor(uniqueValue?.replace(/\D/g, '') || src || uniqueValue || text);
    const diameter = avatarDiameters[size];
    const disc = (
      <View
        aria-hidden={isHidden}
        style={[
          styles.disc,
          { width: diameter, height: diameter, borderRadius: diameter / 2 },
          !source && { backgroundColor: color },
          !withBorder && style,
        ]}
      >
        {isShown && source && (
          <AvatarPicture key={identity} source={source} size={diameter} onError={onError} />
        )}
        {isPhone && <PictureView src={icon_phone} style={phonePictures[size]} />}
        {!isPhone && label !== '' && (
          <Text aria-hidden allowFontScaling={false} style={[labels[size], !source && styles.labelOnColor]}>
            {label.toUpperCase()}
          </Text>
        )}
        {status !== PRESENCE_STATUS.UNAVAILABLE && (
          <View
            // Else an iPhone reads it only as a part of a row, which has its own words for it.
            accessible={!isHidden}
            role="img"
            accessibilityLabel={presenceText(status)}
            style={[styles.presence, presencePlace(diameter), status === PRESENCE_STATUS.AWAY && styles.away]}
          />
        )}
      </View>
    );
    if (!withBorder) {
      return disc;
    }
    const ring = Math.ceil(diameter * 1.3);
    return (
      <View style={style}>
        <View style={[styles.ring, { width: ring, height: ring, borderRadius: ring / 2 }]}>{disc}</View>
      </View>
    );
  },
);

export const firstCharacter = (text: string) => firstCharacters(text.trim(), 1);

/** By code points, since an emoji consists of two UTF-16 units. */
const firstCharacters = (text: string, count: number) => Array.from(text).slice(0, count).join('');

/** The dot is in the avatar's corner. Large avatars don't reach into their corner, so there it is on the edge. */
function presencePlace(diameter: number) {
  const inset = Math.max(0, Math.round((diameter / 2) * (1 - Math.SQRT1_2) - DOT_SIZE / 2));
  return { right: inset, bottom: inset };
}

const label = (style: object, fontSize?: number) => ({
  ...style,
  color: Palette.DarkGrey,
  ...(fontSize && { fontSize }),
});

const labels = StyleSheet.create({
  superSmall: label(Typography.Regular2, 10),
  extraSmall: label(Typography.Regular2, 11),
  semiSmall: label(Typography.Small2),
  small: label(Typography.Heading2),
  medium: label(Typography.Heading2),
  large: label(Typography.Heading1, 60),
  extraLarge: label(Typography.Heading1, 80),
});

const phonePicture = (size: SizeName) => {
  const width = Math.ceil(avatarDiameters[size] * 0.6);
  return { width, height: width, tintColor: Palette.DarkBlue };
};

const phonePictures: Record<SizeName, ReturnType<typeof phonePicture>> = {
  superSmall: phonePicture('superSmall'),
  extraSmall: phonePicture('extraSmall'),
  semiSmall: phonePicture('semiSmall'),
  small: phonePicture('small'),
  medium: phonePicture('medium'),
  large: phonePicture('large'),
  extraLarge: phonePicture('extraLarge'),
};

const styles = StyleSheet.create({
  disc: { alignItems: 'center', justifyContent: 'center', backgroundColor: Palette.LightGrey },
  labelOnColor: { color: Palette.DarkBlue },
  presence: {
    position: 'absolute',
    width: DOT_SIZE,
    height: DOT_SIZE,
    borderRadius: DOT_SIZE / 2,
    borderWidth: 1,
    borderColor: Palette.White,
    backgroundColor: Palette.Accent,
  },
  away: { backgroundColor: Palette.Orange },
  ring: { alignItems: 'center', justifyContent: 'center', backgroundColor: Palette.White },
});
