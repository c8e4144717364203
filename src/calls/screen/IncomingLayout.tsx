/*
 * Offers what can be done with a call that comes in. The calls store decides between two sets of
 * choices: one for a user who is free, and one for a user with another active call. Both sets
 * leave the work to the same screen model, whose canTransfer decides in each whether a transfer is
 * offered. The app's view settings change the sets too, but in different ways.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, View } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import { IconButton } from '../../ui/buttons/IconButton';
import { icon_pause, icon_phone, icon_transfer, icon_voicemail } from '../../ui/images/icons';
import { type Picture, PictureView } from '../../ui/images/Picture';
import { Appearing } from '../../ui/taps/Appearing';
import { Palette } from '../../ui/tokens/Palette';
import { CallActionButton } from './CallActionButton';
import { CallHead } from './CallHead';
import type { LayoutProps } from './CallScreen';
import { CallStatus } from './CallStatus';
import { callStyles } from './callStyles';
import { EndButton } from './roundButtons';
import { callButtonNames, callMessages } from './texts';

/** Somebody calls. */
export const IncomingLayout = observer((props: LayoutProps) => {
  const { formatMessage } = useIntl();
  // Asks the store and not the call shown here. When the other call ends while this one still
  // rings, the choices change to those for a free user.
  const isAlone = !StoreAwareModel.stores.callsStore.activeCall;
  return (
    <View style={styles.screen}>
      <View style={callStyles.margin} />
      <CallHead call={props.call} size="extraLarge">
        <CallStatus text={formatMessage(callMessages.callInc)} />
      </CallHead>
      <Appearing shows={String(isAlone)}>
        {isAlone ? <Choices {...props} /> : <ChoicesBesideCall {...props} />}
      </Appearing>
      <View style={callStyles.margin} />
    </View>
  );
});

/**
 * The setting callsTransferHidden takes away the whole upper row, the hold button included. With
 * the row shown but canTransfer false, hold stands there alone, centred. Declining and answering
 * are offered in every case.
 */
const Choices = observer(({ screen }: LayoutProps) => {
  const { formatMessage } = useIntl();
  const { callsTransferHidden } = StoreAwareModel.stores.appViewSettingsStore;
  return (
    <View style={styles.choices}>
      {!callsTransferHidden && (
        <View style={styles.row}>
          {screen.canTransfer && (
            <CallActionButton
              text={formatMessage(callMessages.optionTransfer)}
              image={<PictureView src={icon_transfer} />}
              onPress={screen.transferCall}
            />
          )}
          <CallActionButton
            text={formatMessage(callMessages.optionHold)}
            image={<PictureView src={icon_pause} />}
            onPress={screen.holdCall}
          />
        </View>
      )}
      <View style={[styles.row, styles.roundButtons]}>
        <EndButton declines roundedSize="semiLarge" onPress={screen.endCall} />
        <IconButton
          rounded
          roundedSize="semiLarge"
          src={icon_phone}
          onPress={screen.answerCall}
          accessibilityLabel={formatMessage(callButtonNames.answer)}
          style={styles.white}
          imageStyle={callStyles.answerCallIcon}
        />
      </View>
    </View>
  );
});

/** The user is talking with somebody else. */
const ChoicesBesideCall = observer(({ screen }: LayoutProps) => {
  // The setting only picks the wording of the last button here. Both wordings run the same
  // answerCall, so the text has to agree with what that does to the other call.
  const { formatMessage } = useIntl();
  const { callsTransferHidden } = StoreAwareModel.stores.appViewSettingsStore;
  const { optionEndCallAndAnswer, optionHoldCallAndAnswer } = callMessages;
  // Gets neither onPress nor a label, because the CallActionButton around it carries both the
  // press and the text. It is a plain function that returns an element, not a component, so
  // defining it on each render remounts nothing.
  const round = (src: Picture, imageStyle?: object) => (
    <IconButton rounded src={src} style={styles.white} imageStyle={imageStyle} />
  );
  // There is no button to decline here; sending the call to voicemail is the way to turn it away.
  return (
    <View style={styles.wideRow}>
      {screen.canTransfer && (
        <CallActionButton
          text={formatMessage(callMessages.optionTransferNewInc)}
          image={round(icon_transfer)}
          onPress={screen.transferCall}
        />
      )}
      <CallActionButton
        text={formatMessage(callMessages.optionSendToVoicemail)}
        image={round(icon_voicemail, callStyles.sendToVoicemailIcon)}
        onPress={screen.sendCallToVoicemail}
      />
      <CallActionButton
        text={formatMessage(callsTransferHidden ? optionEndCallAndAnswer : optionHoldCallAndAnswer)}
        image={round(icon_phone, callStyles.answerCallIcon)}
        onPress={screen.answerCall}
      />
    </View>
  );
});

/**
 * Where row and roundButtons are combined, the later one wins, so the gap is 72 and not 64. In
 * wideRow, flex-start keeps the tops of the buttons level when one text takes more lines than
 * another.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  choices: { gap: 32 },
  row: { flexDirection: 'row', justifyContent: 'center', gap: 64 },
  /** Each stands under one of the choices above, which are wider. */
  roundButtons: { gap: 72 },
  wideRow: { flexDirection: 'row', justifyContent: 'space-evenly', alignItems: 'flex-start' },
  white: { backgroundColor: Palette.White },
});
