/*
 * Draws the bottom sheet in which the greeting is heard: its name, one button to play or pause, a
 * progress bar, and the time played beside the whole length. These values are read from the player
 * while rendering, and as an observer the sheet is drawn again when one of them changes. Presses
 * go to the player, directly or through the screen model, and come back as changed state.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { LOAD_STATES } from '../../../app/appConstants';
import { getDisplayDuration } from '../../../app/dates/dateHelpers';
import { audioPlayerMessages as texts } from '../../../conversations/messages/texts';
import { IconButton } from '../../../ui/buttons/IconButton';
import { ModalDialog } from '../../../ui/dialogs/ModalDialog';
import { icon_pause, icon_play } from '../../../ui/images/icons';
import { ProgressView } from '../../../ui/images/ProgressView';
import { Palette } from '../../../ui/tokens/Palette';
import { Typography } from '../../../ui/tokens/Typography';
import { PlaybackProgressBar } from './PlaybackProgressBar';
import type { VoicemailScreenModel } from './VoicemailScreenModel';

interface ListenSheetProps {
  /**
   * The whole model rather than its player, because a start needs the address of the greeting,
   * which the model knows and the player doesn't keep.
   */
  voicemail: VoicemailScreenModel;
  name: string;
}

/**
 * Any load state but LOADING shows the controls. The button follows voicemailPlaying, so it also
 * turns back to play when the sound ends or a call pauses it.
 */
export const ListenSheet = observer(({ voicemail, name }: ListenSheetProps) => {
  const { player } = voicemail;
  const { formatMessage } = useIntl();
  return (
    <ModalDialog
      name="listen-voicemail"
      visible={player.listenVoicemailVisible}
      bottomSheet
      onClose={player.close}
    >
      {player.voicemailSoundLoadState === LOAD_STATES.LOADING ? (
        <ProgressView style={styles.progress} />
      ) : (
        <View style={styles.sheet}>
          <View style={styles.line}>
            <Text style={styles.name} numberOfLines={1}>
              {name}
            </Text>
            <IconButton
              src={player.voicemailPlaying ? icon_pause : icon_play}
              accessibilityLabel={formatMessage(player.voicemailPlaying ? texts.pause : texts.play)}
              onPress={
                player.voicemailPlaying ? player.pauseVoicemailPlaying : voicemail.startVoicemailPlaying
              }
              imageStyle={styles.icon}
            />
          </View>
          <PlaybackProgressBar value={player.voicemailProgress} />
          <View style={styles.line}>
            <Text style={styles.time}>{getDisplayDuration(player.voicemailPlayingTime)}</Text>
            <Text style={styles.time}>{getDisplayDuration(player.voicemailDuration)}</Text>
          </View>
        </View>
      )}
    </ModalDialog>
  );
});

const styles = StyleSheet.create({
  progress: { marginBottom: 32 },
  sheet: { paddingHorizontal: 24, paddingBottom: 16 },
  line: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  name: { ...Typography.Regular3, color: Palette.DarkBlue, flex: 1, marginRight: 16, textAlign: 'left' },
  icon: { width: 18, height: 18, tintColor: Palette.DarkBlue },
  time: { ...Typography.ExtraSmall3, color: Palette.DarkGrey },
});
