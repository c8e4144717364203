/*
 * Draws one call as a pressable row: avatar, name of the other side, duration, and a line that
 * says whether the call is on hold. The row decides nothing itself: it hands its call back through
 * onPress, and the parent chooses what a press does. As an observer it follows the call's own
 * observable state, so a change between active and held redraws the row without new props.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import type { Call } from '../call/Call';
import { CallAvatar } from '../screen/CallAvatar';
import { CallDuration } from '../screen/CallDuration';
import { activeCallsMessages } from './texts';

interface ActiveCallRowProps {
  call: Call;
  /**
   * Gets the row's own call back, so that one handler can serve all rows. The row only passes the
   * promise on to the touchable and doesn't handle a rejection.
   */
  onPress: (call: Call) => Promise<void>;
}

export const ActiveCallRow = observer(({ call, onPress }: ActiveCallRowProps) => {
  const { formatMessage } = useIntl();
  // isOnHold derives from the call's observed state. One reading serves both the label and the
  // colour of the duration, so the two can't disagree.
  const { activeParticipantName, isOnHold } = call;
  return (
    <PlatformTouchable onPress={() => onPress(call)}>
      <View style={styles.row}>
        <CallAvatar call={call} size="small" style={styles.avatar} />
        <View style={styles.texts}>
          <View style={styles.firstLine}>
            <Text style={styles.name} numberOfLines={1}>
              {activeParticipantName}
            </Text>
            <CallDuration call={call} style={[styles.duration, isOnHold && styles.waiting]} />
          </View>
          <Text style={styles.status} numberOfLines={1}>
            {formatMessage(isOnHold ? activeCallsMessages.callOnHold : activeCallsMessages.callActive)}
          </Text>
        </View>
      </View>
    </PlatformTouchable>
  );
});

/**
 * The name takes the free width, so a long one is cut and doesn't push the duration out. `waiting`
 * comes after `duration` in the style array, which lets its orange win while the call is on hold.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16, paddingVertical: 12 },
  avatar: { marginRight: 16 },
  texts: { flex: 1 },
  firstLine: { flexDirection: 'row', alignItems: 'baseline' },
  name: { ...Typography.Regular1, flex: 1, marginRight: 16, textAlign: 'left' },
  duration: { ...Typography.Small1, color: Palette.Accent },
  waiting: { color: Palette.Orange },
  status: { ...Typography.Small1, color: Palette.DarkGrey, textAlign: 'left' },
});
