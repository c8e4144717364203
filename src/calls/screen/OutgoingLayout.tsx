/*
 * Shows a call that has not been answered yet, with its progress, the toggles and the button that
 * ends it. The toggles act on the call directly, while ending goes through the screen model. As an
 * observer it follows the call, so the status changes from calling to ringing without any state
 * here.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { CALL_RECIPIENT_TYPES } from '../callConstants';
import { CallHead } from './CallHead';
import type { LayoutProps } from './CallScreen';
import { CallStatus } from './CallStatus';
import { callStyles } from './callStyles';
import { CameraButton, EndButton, MicrophoneButton } from './roundButtons';
import { callMessages } from './texts';

/** Somebody is called. */
export const OutgoingLayout = observer(({ call, screen }: LayoutProps) => {
  const { formatMessage } = useIntl();
  const { callsVideoHidden } = StoreAwareModel.stores.appViewSettingsStore;
  // A group call never gets the camera button, and the setting can remove it from the others. The
  // microphone stays in both cases.
  const hasCamera = call.type !== CALL_RECIPIENT_TYPES.CONFERENCE && !callsVideoHidden;
  return (
    <View style={styles.screen}>
      <View style={callStyles.margin} />
      <CallHead call={call} size="extraLarge">
        <CallStatus
          text={formatMessage(call.isRinging ? callMessages.callOutAndRing : callMessages.callOut)}
        />
      </CallHead>
      <View style={styles.buttons}>
        <View style={styles.toggles}>
          {hasCamera && <CameraButton call={call} />}
          <MicrophoneButton call={call} />
        </View>
        <EndButton roundedSize="semiLarge" onPress={screen.endCall} />
      </View>
      <View style={callStyles.margin} />
    </View>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1 },
  buttons: { alignItems: 'center', gap: 48 },
  toggles: { flexDirection: 'row', gap: 48 },
});
