/*
 * Lays out a running call, for two people or for a group. The type of the call decides the middle:
 * a list of members for a group, otherwise the other person with duration and hold status. The top
 * row and the bottom part with the actions serve both kinds. Each part gets the same call and
 * screen model, and the parts meet only through these.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { IconButton } from '../../ui/buttons/IconButton';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { useScreenTitle } from '../../ui/focus/useScreenTitle';
import { icon_resize } from '../../ui/images/icons';
import { Palette } from '../../ui/tokens/Palette';
import { TOUCH_SIZE } from '../../ui/tokens/sizes';
import { Typography } from '../../ui/tokens/Typography';
import { activeCallsMessages } from '../activeCalls/texts';
import { CALL_RECIPIENT_TYPES } from '../callConstants';
import { CallActions } from './CallActions';
import { CallDuration } from './CallDuration';
import { CallHead } from './CallHead';
import type { LayoutProps } from './CallScreen';
import { CallStatus } from './CallStatus';
import { ConferenceMemberList } from './ConferenceMemberList';
import { callStyles } from './callStyles';
import { EndButton } from './roundButtons';
import { callButtonNames, callMessages } from './texts';

/** The two talk, or one of them waits. */
export const TalkLayout = observer((props: LayoutProps) => {
  const { call, screen } = props;
  const { formatMessage } = useIntl();
  const isConference = call.type === CALL_RECIPIENT_TYPES.CONFERENCE;
  // Only the other calls show it.
  useScreenTitle(isConference ? call.activeParticipantName : '');
  // The head that carries the duration is missing in a group call, so the top row is told the kind
  // of call and shows the duration there instead. The end button stands outside the ScrollView and
  // so stays in reach while the actions scroll.
  return (
    <View style={styles.screen}>
      <TopRow {...props} isConference={isConference} />
      {isConference ? (
        <ConferenceMemberList {...props} />
      ) : (
        <>
          <View style={styles.gap} />
          <CallHead call={call} size="large">
            <CallDuration call={call} style={callStyles.status} />
            {call.isOnHold && <CallStatus text={formatMessage(activeCallsMessages.callOnHold)} />}
          </CallHead>
        </>
      )}
      <View style={styles.bottom}>
        <ScrollView style={styles.actions}>
          <CallActions {...props} />
        </ScrollView>
        <EndButton onPress={screen.endCall} />
      </View>
    </View>
  );
});

const TopRow = observer(({ call, isConference, screen }: LayoutProps & { isConference: boolean }) => {
  const { formatMessage } = useIntl();
  // The comparison with 0 below matters: a bare number before && would put a 0 directly into a
  // View, which React Native does not allow outside a Text. With 1 the link reads "1 call on
  // hold", with 3 "3 calls on hold".
  const callsOnHoldNumber = screen.otherCallsOnHold;
  return (
    <View style={styles.topRow}>
      <View style={styles.slot} />
      <View style={styles.middle}>
        {callsOnHoldNumber > 0 && (
          <PlatformTouchable onPress={screen.callsOnHoldPress}>
            <View style={styles.link}>
              <Text style={styles.callsOnHold}>
                {formatMessage(callMessages.callsOnHold, { callsOnHoldNumber })}
              </Text>
            </View>
          </PlatformTouchable>
        )}
        {isConference && <CallDuration call={call} style={callStyles.status} />}
      </View>
      <IconButton
        src={icon_resize}
        onPress={screen.navigateBack}
        accessibilityLabel={formatMessage(callButtonNames.minimize)}
      />
    </View>
  );
});

/**
 * The empty slot on the left is meant to balance the minimize button on the right, so that the
 * middle stays centred. The actions take no more height than their content and shrink in a low
 * window, where they scroll. The gap above the head can shrink as well, from 24 down to nothing.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  topRow: { flexDirection: 'row', alignItems: 'center', minHeight: 56, paddingHorizontal: 8 },
  slot: { width: TOUCH_SIZE },
  middle: { flex: 1, alignItems: 'center' },
  link: { paddingVertical: 8 },
  callsOnHold: { ...Typography.Small1, color: Palette.Accent },
  gap: { flexBasis: 24, flexShrink: 1 },
  actions: { flexGrow: 0, flexShrink: 1, alignSelf: 'stretch' },
  bottom: { flexShrink: 1, alignItems: 'center', gap: 16, paddingTop: 8, paddingBottom: 48 },
});
