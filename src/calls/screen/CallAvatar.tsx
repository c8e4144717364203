/*
 * Draws a round picture for a call in one of three ways: the avatar of a known participant, else
 * the image whose address the call carries, else a white phone on a coloured disc. An image that
 * fails to load clears its address on the call, which leaves the phone as the last resort.
 */
import { observer } from 'mobx-react-lite';
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Avatar } from '../../ui/avatars/Avatar';
import { avatarDiameters } from '../../ui/avatars/avatarSizes';
import { icon_phone_large } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import type { SizeName } from '../../ui/tokens/sizes';
import type { Call } from '../call/Call';
import { CALL_RECIPIENT_TYPES } from '../callConstants';

const { PERSON, PARTICIPANT } = CALL_RECIPIENT_TYPES;

interface CallAvatarProps {
  call: Call;
  size: SizeName;
  style?: StyleProp<ViewStyle>;
}

/** The picture of the other side. Fallback: the one that came with the call, then a phone. */
export const CallAvatar = observer(({ call, size, style }: CallAvatarProps) => {
  const { activeParticipant, tempAvatarUrl, type } = call;
  const diameter = avatarDiameters[size];
  const round = { width: diameter, height: diameter, borderRadius: Math.ceil(diameter / 2) };
  // A conference goes on to the fallbacks even if it has an active participant.
  if (activeParticipant && !activeParticipant.isUnknown && (type === PERSON || type === PARTICIPANT)) {
    return (
      <View style={style}>
        <Avatar
          size={size}
          text={activeParticipant.name}
          src={activeParticipant.avatar}
          uniqueValue={activeParticipant.jid}
        />
      </View>
    );
  }
  // This changes the call, not just this component, so a later avatar of the same call doesn't try
  // the broken address again.
  const clearTempAvatar = () => {
    call.tempAvatarUrl = undefined;
  };
  // The phone takes 60 percent of the disc, rounded up: a diameter of 72 gives 43.2, hence 44.
  const side = Math.ceil(diameter * 0.6);
  return (
    <View style={style}>
      {tempAvatarUrl ? (
        <Image source={{ uri: tempAvatarUrl }} style={round} onError={clearTempAvatar} />
      ) : (
        <View style={[styles.disc, round]}>
          <PictureView
            src={icon_phone_large}
            style={{ width: side, height: side, tintColor: Palette.White }}
          />
        </View>
      )}
    </View>
  );
});

const styles = StyleSheet.create({
  disc: { alignItems: 'center', justifyContent: 'center', backgroundColor: Palette.Madang },
});
