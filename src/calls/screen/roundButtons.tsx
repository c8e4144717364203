/*
 * Provides the round buttons that the call layouts share. The end button only reports the press,
 * while the two toggles work on the call itself and draw their state from it, so they cannot
 * disagree with it.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { IconButton } from '../../ui/buttons/IconButton';
import { icon_microphone, icon_mute, icon_phone_hangup, icon_video } from '../../ui/images/icons';
import { Palette } from '../../ui/tokens/Palette';
import type { Call } from '../call/Call';
import { callStyles } from './callStyles';
import { callButtonNames, callMessages } from './texts';

interface EndButtonProps {
  onPress: () => void;
  roundedSize?: 'medium' | 'semiLarge';
  /** For a call that rings: declines it. */
  declines?: boolean;
}

/**
 * Setting declines changes only the spoken name; the press runs whatever onPress the layout
 * passes.
 */
export function EndButton({ onPress, roundedSize = 'medium', declines = false }: EndButtonProps) {
  const { formatMessage } = useIntl();
  return (
    <IconButton
      rounded
      roundedSize={roundedSize}
      src={icon_phone_hangup}
      onPress={onPress}
      accessibilityLabel={formatMessage(declines ? callButtonNames.decline : callButtonNames.end)}
      style={callStyles.endCallIconButton}
      imageStyle={callStyles.endCallIcon}
    />
  );
}

/**
 * The method toggleVideo is handed over detached from its call, so it must work without being
 * called on it. The same goes for toggleAudio below.
 */
export const CameraButton = observer(({ call }: { call: Call }) => {
  const { formatMessage } = useIntl();
  return (
    <IconButton
      rounded
      src={icon_video}
      onPress={call.toggleVideo}
      accessibilityRole="switch"
      accessibilityLabel={formatMessage(callMessages.optionVideo)}
      aria-checked={call.useVideo}
      style={styles.toggle}
      imageStyle={call.useVideo && callStyles.turnedOnIcon}
    />
  );
});

/**
 * The switch is named "Mute", so its state is the reverse of useAudio: with audio on it is
 * unchecked and untinted, with audio off it is checked and accented.
 */
export const MicrophoneButton = observer(({ call }: { call: Call }) => {
  const { formatMessage } = useIntl();
  return (
    <IconButton
      rounded
      src={call.useAudio ? icon_microphone : icon_mute}
      onPress={call.toggleAudio}
      accessibilityRole="switch"
      accessibilityLabel={formatMessage(callMessages.optionMute)}
      aria-checked={!call.useAudio}
      style={styles.toggle}
      imageStyle={!call.useAudio && callStyles.turnedOnIcon}
    />
  );
});

const styles = StyleSheet.create({ toggle: { backgroundColor: Palette.White } });
