/*
 * Fills the screen with the picture from the other side and lays the name, the duration and the
 * buttons over it. The user's own picture appears in a corner while the call uses video. The
 * streams and flags are read from the call during render, so a new stream or a toggled camera
 * redraws the layout.
 */
import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { VideoView } from '../../platform/media/VideoView';
import { useScreenTitle } from '../../ui/focus/useScreenTitle';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { CALL_RECIPIENT_TYPES } from '../callConstants';
import { CallDuration } from './CallDuration';
import type { LayoutProps } from './CallScreen';
import { CameraButton, EndButton, MicrophoneButton } from './roundButtons';

/** The other side is seen. */
export const VideoLayout = observer(({ call, screen }: LayoutProps) => {
  const { callsVideoHidden } = StoreAwareModel.stores.appViewSettingsStore;
  const { isConnectedToThisDevice, localStream, remoteStream, type, useVideo } = call;
  const title = useScreenTitle(call.activeParticipantName);
  // Camera and microphone are offered only when the call is connected to this device; the camera
  // also needs a call that is no conference and a setting that allows video. Ending is possible in
  // every case.
  const hasCamera = isConnectedToThisDevice && type !== CALL_RECIPIENT_TYPES.CONFERENCE && !callsVideoHidden;
  return (
    <View style={styles.screen}>
      <VideoView stream={remoteStream} fit="cover" style={StyleSheet.absoluteFill} />
      <View style={styles.title}>
        <Text ref={title} accessibilityRole="header" style={[styles.text, styles.name]} numberOfLines={1}>
          {call.activeParticipantName}
        </Text>
        <Text style={styles.text}> - </Text>
        <CallDuration call={call} style={styles.text} />
      </View>
      {useVideo && <VideoView mirrored onTop stream={localStream} fit="contain" style={styles.preview} />}
      <View style={styles.buttons}>
        {hasCamera && <CameraButton call={call} />}
        <EndButton onPress={screen.endCall} />
        {isConnectedToThisDevice && <MicrophoneButton call={call} />}
      </View>
    </View>
  );
});

/**
 * The shadow keeps the white text readable over a bright picture. The preview's lower edge lies 98
 * above that of the buttons (146 - 48), so a taller button row needs a higher preview.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Palette.Black },
  title: { flexDirection: 'row', justifyContent: 'center', padding: 16 },
  name: { flexShrink: 1 },
  text: {
    ...Typography.Regular1,
    color: Palette.White,
    textShadowColor: Palette.Black,
    textShadowRadius: 4,
    textShadowOffset: { width: 0, height: 1 },
  },
  preview: { position: 'absolute', right: 16, bottom: 146, width: 121, height: 96 },
  buttons: {
    position: 'absolute',
    bottom: 48,
    left: 0,
    right: 0,
    flexDirection: 'row',
    justifyContent: 'center',
    gap: 24,
  },
});
