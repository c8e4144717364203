/*
 * Draws the buttons of a call that goes on. On each render the call, the screen model and the
 * account's settings are turned into a flat list of actions, the list is split into rows, and each
 * entry becomes a button, or a spacer where the place is empty. The list is built inside the
 * render of an observer, so a change of the observable state that it reads brings the buttons up
 * to date.
 */
import { observer } from 'mobx-react-lite';
import { type MessageDescriptor, useIntl } from 'react-intl';
import { View } from 'react-native';
import { StoreAwareModel } from '../../app/stores/StoreAwareModel';
import {
  icon_info,
  icon_mute,
  icon_pause,
  icon_record,
  icon_speaker,
  icon_transfer,
  icon_video,
} from '../../ui/images/icons';
import { type Picture, PictureView } from '../../ui/images/Picture';
import { Appearing } from '../../ui/taps/Appearing';
import { CALL_RECIPIENT_TYPES } from '../callConstants';
import { CallActionButton } from './CallActionButton';
import type { LayoutProps } from './CallScreen';
import { callStyles } from './callStyles';
import { callMessages } from './texts';

interface Action {
  text: MessageDescriptor;
  src: Picture;
  /**
   * Without it CallActionButton draws the picture and text with nothing to press, as for a
   * recording that already runs.
   */
  onPress?: () => void;
  isHighlighted?: boolean;
  /** Of what can be turned on and off. */
  checked?: boolean;
}

/** What can be done with a call that goes on, as far as it runs here and the account has it. */
function actionsFor({ call, screen }: LayoutProps): Action[] {
  const { callsRecordInCallHidden, callsTransferHidden, callsVideoHidden } =
    StoreAwareModel.stores.appViewSettingsStore;
  const isHere = call.isConnectedToThisDevice;
  const isConference = call.type === CALL_RECIPIENT_TYPES.CONFERENCE;
  // Each entry is false or an action, and their order is the order on the screen. A call with a
  // person, on this device, with nothing hidden and transfer allowed, gives transfer, hold,
  // speaker, video, record and mute; a conference gives hold, speaker, join info, record and mute.
  // Join info never meets transfer or video, so there are at most six.
  const actions: (Action | false)[] = [
    isHere &&
      !isConference &&
      screen.canTransfer && {
        text: callMessages.optionTransfer,
        src: icon_transfer,
        onPress: screen.transferCall,
      },
    !callsTransferHidden && {
      text: callMessages.optionHold,
      src: icon_pause,
      // The user's other device may have put it on hold, too.
      onPress: call.isOnHold ? screen.resumeCall : screen.holdCall,
      isHighlighted: call.isOnHold,
      checked: call.isOnHold || undefined,
    },
    isHere && {
      text: callMessages.optionSpeaker,
      src: icon_speaker,
      onPress: call.toggleSpeaker,
      isHighlighted: call.useSpeaker,
      checked: call.useSpeaker,
    },
    isConference && { text: callMessages.optionJoinInfo, src: icon_info, onPress: screen.showJoinInfo },
    isHere &&
      !isConference &&
      !callsVideoHidden && {
        text: callMessages.optionVideo,
        src: icon_video,
        onPress: call.toggleVideo,
        isHighlighted: call.useVideo,
        checked: call.useVideo,
      },
    !callsRecordInCallHidden && {
      text: callMessages.optionRecord,
      src: icon_record,
      onPress: call.isRecording ? undefined : screen.recordCall,
      isHighlighted: call.isRecording,
    },
    isHere && {
      text: callMessages.optionMute,
      src: icon_mute,
      onPress: call.toggleAudio,
      isHighlighted: !call.useAudio,
      checked: !call.useAudio,
    },
  ];
  return actions.filter((action) => action !== false);
}

/** The actions in one or two rows; a gap keeps the last one at the edge where there are two or five. */
function rowsOf<Entry>(actions: readonly Entry[]): (Entry | undefined)[][] {
  // A copy, since splice changes the array it works on.
  const places: (Entry | undefined)[] = [...actions];
  // The gap goes before the last entry: two become a, gap, b; five become a, b, c and d, gap, e.
  if (actions.length === 2 || actions.length === 5) {
    places.splice(-1, 0, undefined);
  }
  // Four share one row; six, or five with the gap, make two rows of three.
  const first = actions.length === 4 ? 4 : 3;
  // With four or fewer actions the second slice is empty and the filter drops it; with none there
  // is no row at all.
  return [places.slice(0, first), places.slice(first)].filter((row) => row.length > 0);
}

/**
 * The gap is never the first place of a row, so row[0] has a text id that can serve as the key.
 */
export const CallActions = observer((props: LayoutProps) => {
  const { formatMessage } = useIntl();
  const actions = actionsFor(props);
  return (
    <Appearing shows={actions.map(({ text }) => text.id).join()}>
      {rowsOf(actions).map((row) => (
        <View
          key={row[0]!.text.id}
          style={row.length === 4 ? callStyles.callActionsRow4 : callStyles.callActionsRow2And3}
        >
          {row.map((action) =>
            action ? (
              <CallActionButton
                key={action.text.id}
                text={formatMessage(action.text)}
                image={
                  <PictureView
                    src={action.src}
                    style={action.isHighlighted ? callStyles.textIconImageActive : callStyles.textIconImage}
                  />
                }
                onPress={action.onPress}
                checked={action.checked}
                textStyle={action.isHighlighted ? callStyles.textIconTextActive : callStyles.textIconText}
              />
            ) : (
              <CallActionButton key="spacer" text="" />
            ),
          )}
        </View>
      ))}
    </Appearing>
  );
});
