import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import type { Call } from '../call/Call';
import { CallAvatar } from './CallAvatar';

/** Who calls or is called, and how that stands. */
export const CallHead = observer(({ call, status }: { call: Call; status: string }) => (
  <View style={styles.head}>
    <CallAvatar call={call} size="extraLarge" style={styles.avatar} />
    <Text accessibilityRole="header" style={styles.name} numberOfLines={2}>
      {call.activeParticipantName}
    </Text>
    <Text style={styles.status}>{status}</Text>
  </View>
));

const styles = StyleSheet.create({
  head: { alignItems: 'center', paddingHorizontal: 24 },
  avatar: { marginBottom: 24 },
  name: { ...Typography.Heading1, textAlign: 'center' },
  status: { ...Typography.Regular2, color: Palette.DarkGrey, marginTop: 8 },
});
