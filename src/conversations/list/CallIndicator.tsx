/*
 * Draws a small icon and a text for a call, both in one colour. A call on hold gets the pause
 * icon, orange and its duration. Otherwise the phone icon stands beside a fixed text, or beside
 * the duration if the caller asks for it.
 */
import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { getDisplayDuration } from '../../app/dates/dateHelpers';
import { commonMessages } from '../../app/language/commonMessages';
import type { Call } from '../../calls/call/Call';
import { icon_pause, icon_phone } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';

interface CallIndicatorProps {
  call: Call;
  /** Shows the duration also for a call that isn't on hold. */
  showsDuration?: boolean;
}

/** Shows in a conversation's row that there is a call with it. */
export const CallIndicator = observer(({ call, showsDuration = false }: CallIndicatorProps) => {
  const { formatMessage } = useIntl();
  // Shared by icon and text, so that the two can't differ.
  const color = call.isOnHold ? Palette.Orange : Palette.Accent;
  return (
    <View style={styles.call}>
      <PictureView
        src={call.isOnHold ? icon_pause : icon_phone}
        style={{ width: 16, height: 16, tintColor: color }}
      />
      <Text style={[Typography.Small3, { color }]}>
        {call.isOnHold || showsDuration
          ? getDisplayDuration(call.duration ?? 0)
          : formatMessage(commonMessages.callNow)}
      </Text>
    </View>
  );
});

/**
 * The gap of 12 separates icon and text, so neither needs a margin of its own.
 */
const styles = StyleSheet.create({ call: { flexDirection: 'row', alignItems: 'center', gap: 12 } });
