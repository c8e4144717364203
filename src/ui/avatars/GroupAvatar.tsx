/*
 * Draws two round members of a group within the square that a single avatar of the same size would
 * fill. `GroupAvatar` takes the first two of the last participants and places them, with a white
 * disc between them as a border. `GroupMember` draws one of them: the picture when it can be
 * shown, else a phone icon or the first letter of the name.
 */
import { observer } from 'mobx-react-lite';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { PHONE_AVATAR_SRC } from '../../app/appConstants';
import type { Conversation } from '../../messaging/conversations/Conversation';
import { icon_phone } from '../images/icons';
import { PictureView } from '../images/Picture';
import { Palette } from '../tokens/Palette';
import type { SizeName } from '../tokens/sizes';
import { Typography } from '../tokens/Typography';
import { firstCharacter } from './Avatar';
import { AvatarPicture } from './AvatarPicture';
import { avatarDiameters } from './avatarSizes';
import { useRandomColor } from './randomColors';
import { useAvatarPicture } from './useAvatarPicture';

interface GroupAvatarProps {
  conversation: Conversation;
  size?: SizeName;
  style?: StyleProp<ViewStyle>;
}

/** A group's first two members, overlapping. */
export const GroupAvatar = observer(({ conversation, size = 'medium', style }: GroupAvatarProps) => {
  // With a single participant `back` is undefined. Spreading it passes no props, so the disc
  // behind is drawn without a letter.
  const [front, back] = conversation
    .getLastParticipants()
    .map(({ data: { avatar, name } }) => ({ avatar, name }));
  const box = avatarDiameters[size];
  const edge = Math.ceil(box * 0.75);
  // In a box of 100, a member is 67 wide and the front one starts at 33, so it ends at the box's
  // edge. The white disc starts at 31 and is 75 wide. Later children cover earlier ones, so the
  // order must stay: back, white disc, front.
  const place = box * 0.33;
  return (
    <View style={[{ width: box, height: box }, style]} aria-hidden>
      <GroupMember {...back} size={size} />
      <View
        style={[
          styles.edge,
          { left: place - 2, top: place - 2, width: edge, height: edge, borderRadius: edge / 2 },
        ]}
      />
      <View style={[styles.front, { left: place, top: place }]}>
        <GroupMember {...front} size={size} />
      </View>
    </View>
  );
});

interface GroupMemberProps {
  avatar?: string | null;
  name?: string;
  size: SizeName;
}

const GroupMember = observer(({ avatar, name = '', size }: GroupMemberProps) => {
  // This value stands for an icon and not for a picture, so it also keeps the letter away.
  const isPhone = avatar === PHONE_AVATAR_SRC;
  const { source, isShown, identity, onError } = useAvatarPicture(avatar);
  const color = useRandomColor(avatar || name);
  const diameter = Math.ceil(avatarDiameters[size] * 0.666);
  // The icon takes 60% of the member's disc, not of the whole box: 41 for a disc of 67.
  const phone = Math.ceil(diameter * 0.6);
  return (
    <View
      style={[
        styles.member,
        { width: diameter, height: diameter, borderRadius: Math.ceil(diameter / 2) },
        !source && { backgroundColor: color },
      ]}
    >
      {isShown && source && (
        <AvatarPicture key={identity} source={source} size={diameter} onError={onError} />
      )}
      {isPhone && (
        <PictureView src={icon_phone} style={{ width: phone, height: phone, tintColor: Palette.DarkBlue }} />
      )}
      {!isPhone && !isShown && (
        <Text allowFontScaling={false} style={labels[size]}>
          {firstCharacter(name).toUpperCase()}
        </Text>
      )}
    </View>
  );
});

/**
 * The colour comes after the spread, so it replaces one that the typography may bring.
 */
const label = (style: object) => ({ ...style, color: Palette.DarkBlue });

/**
 * The letters don't follow the system's font scaling, since the discs have fixed sizes.
 */
const labels = StyleSheet.create({
  superSmall: label(Typography.ExtraSmall1),
  extraSmall: label(Typography.ExtraSmall1),
  semiSmall: label(Typography.Heading2),
  small: label(Typography.Heading2),
  medium: label(Typography.Heading2),
  large: label(Typography.Heading1),
  extraLarge: label({ ...Typography.Heading1, fontSize: 60 }),
});

/**
 * Only the white disc and the front member are placed absolutely; the back one stays in the normal
 * flow, at the top left.
 */
const styles = StyleSheet.create({
  member: { alignItems: 'center', justifyContent: 'center', backgroundColor: Palette.LightGrey },
  edge: { position: 'absolute', backgroundColor: Palette.White },
  front: { position: 'absolute' },
});
