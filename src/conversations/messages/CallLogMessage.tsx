import { observer } from 'mobx-react-lite';
import { useCallback, useState } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayDuration } from '../../app/dates/dateHelpers';
import { handleApiError } from '../../app/errors/apiErrors';
import { commonMessages } from '../../app/language/commonMessages';
import type { CallLog } from '../../messaging/callLogs/CallLog';
import { callLogMessages } from '../../messaging/callLogs/texts';
import { Button } from '../../ui/buttons/Button';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { showActionSheet } from '../../ui/dialogs/showActionSheet';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { AudioPlayer } from './AudioPlayer';
import { messageBoxMessages } from './texts';

interface CallLogMessageProps {
  callLog: CallLog;
  /** If given, a missed call has a button to call back. */
  onCallBackClick?: () => void;
  /** If given, the card has a button for the message's labels. */
  onShowLabels?: () => void;
}

/** A call, a recorded call or a voicemail among the messages. */
export const CallLogMessage = observer(({ callLog, onCallBackClick, onShowLabels }: CallLogMessageProps) => {
  const { formatMessage } = useIntl();
  const [audioFileUrl, setAudioFileUrl] = useState('');
  const onAudioUrlLoading = useCallback(async () => {
    try {
      setAudioFileUrl((await callLog.getCallFileUrl()).url);
    } catch (error) {
      handleApiError({ error });
      throw error;
    }
  }, [callLog]);

  const { isDetailedCallLog, isMissedCall, isCallRecording, isVoiceMail, callDuration } = callLog;
  if (!isDetailedCallLog && !isCallRecording && !isVoiceMail) {
    return null;
  }
  const offersCallBack = isVoiceMail || (isDetailedCallLog && isMissedCall);
  const holdsControls = offersCallBack || !isDetailedCallLog;

  const card = (
    <View style={styles.card}>
      <View style={styles.row}>
        <Text style={styles.text}>{callLog.callLogMainText}</Text>
        {offersCallBack ? (
          onCallBackClick && (
            <Button
              title={formatMessage(callLogMessages.callBack)}
              onPress={onCallBackClick}
              extendedHitSlop
              style={styles.callBack}
              textStyle={styles.callBackText}
            />
          )
        ) : (
          <Text style={styles.duration}>{getDisplayDuration(callDuration, true)}</Text>
        )}
      </View>
      {!isDetailedCallLog && (
        <AudioPlayer
          url={audioFileUrl}
          duration={callDuration}
          onUrlLoading={onAudioUrlLoading}
          style={styles.player}
        />
      )}
    </View>
  );
  if (!onShowLabels) {
    return card;
  }
  const showOptions = () =>
    showActionSheet([
      { text: formatMessage(messageBoxMessages.labelsOption), callback: onShowLabels },
      { text: formatMessage(commonMessages.cancel), cancel: true },
    ]);
  return (
    <PlatformTouchable
      // Screen readers reach the controls in the card only when the card itself is no button.
      {...(holdsControls && { accessible: false, accessibilityRole: 'none' })}
      onPress={showOptions}
      onLongPress={showOptions}
      style={styles.place}
    >
      {card}
    </PlatformTouchable>
  );
});

const styles = StyleSheet.create({
  place: { alignSelf: 'stretch' },
  card: {
    alignSelf: 'stretch',
    marginTop: 8,
    borderWidth: 1,
    borderColor: Palette.MidGrey,
    borderRadius: 12,
  },
  row: {
    flexDirection: 'row',
    // On a narrow phone, or with larger texts, the buttons wrap below the text.
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: 32,
    rowGap: 4,
    paddingVertical: 12,
    paddingHorizontal: 16,
  },
  // With `flexGrow` on the text, phones take it to need no width, and never wrap.
  text: { ...Typography.Small1, flexShrink: 1, textAlign: 'left' },
  duration: { ...Typography.Small1, color: Palette.DarkGrey },
  callBack: { height: 0 },
  callBackText: { ...Typography.Small1, color: Palette.Accent, paddingHorizontal: 0, paddingVertical: 0 },
  player: { marginBottom: 16 },
});
