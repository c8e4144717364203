/*
 * Draws one row with the elapsed recording time, an interruption notice and two buttons. All of
 * its state lives in the MessageInputModel passed in: the observer redraws as recordVoiceTime and
 * isRecordingInterrupted change, and the presses go straight back to that model's handlers. The
 * component itself neither starts nor stops a timer or a recording.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayDuration } from '../../app/dates/dateHelpers';
import { Button } from '../../ui/buttons/Button';
import { icon_record_voice } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { ScreenContainer } from '../../ui/screens/ScreenContainer';
import { useAnnouncement } from '../../ui/screens/useAnnouncement';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import type { MessageInputModel } from './MessageInputModel';
import { composerMessages } from './texts';

interface RecordingBarProps {
  input: MessageInputModel;
  /**
   * Both labels come from the parent and are passed on as they are. There is no default here, so a
   * parent that leaves one out gives that button an undefined title.
   */
  buttonText?: string;
  cancelRecordingText?: string;
}

/** Replaces the composer while a voice message is recorded. */
export const RecordingBar = observer(({ input, buttonText, cancelRecordingText }: RecordingBarProps) => {
  const { formatMessage } = useIntl();
  // One string serves both the visible text and the announcement, so the two can't differ. It is
  // empty while the recording runs undisturbed; the view around it stays mounted with flex: 1 and
  // so keeps the buttons at the right edge.
  const state = input.isRecordingInterrupted ? formatMessage(composerMessages.recordingInterrupted) : '';
  useAnnouncement(state);
  return (
    <ScreenContainer forceInset={{ bottom: 'always', top: 'never' }} style={styles.box}>
      <View style={styles.row}>
        <PictureView src={icon_record_voice} style={styles.icon} />
        <Text style={styles.time}>{getDisplayDuration(input.recordVoiceTime)}</Text>
        <View style={styles.state}>
          <Text style={styles.stateText} numberOfLines={1}>
            {state}
          </Text>
        </View>
        <Button
          title={cancelRecordingText}
          onPress={input.onRecordVoiceCancelClick}
          extendedHitSlop
          style={styles.button}
          textStyle={styles.cancel}
        />
        <Button
          title={buttonText}
          onPress={input.onRecordVoiceSendClick}
          extendedHitSlop
          style={styles.button}
          textStyle={styles.send}
        />
      </View>
    </ScreenContainer>
  );
});

const styles = StyleSheet.create({
  box: { backgroundColor: Palette.White, borderTopWidth: 1, borderTopColor: Palette.MidGrey },
  row: { flexDirection: 'row', alignItems: 'center', height: 56, paddingLeft: 16, paddingRight: 6 },
  icon: { width: 24, height: 24, tintColor: Palette.AlertRed },
  time: { ...Typography.Small1, marginLeft: 8, fontVariant: ['tabular-nums'] },
  state: { flex: 1, marginLeft: 8 },
  stateText: { ...Typography.Small1, color: Palette.AlertRed },
  button: { height: 44 },
  cancel: { ...Typography.Small1, color: Palette.DarkGrey },
  send: { ...Typography.Small3, color: Palette.Accent },
});
