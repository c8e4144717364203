import { observer } from 'mobx-react-lite';
import { StyleSheet, Text, View } from 'react-native';
import type { Call } from '../call/Call';
import { CallAvatar } from './CallAvatar';
import { callStyles } from './callStyles';

/** Who calls or is called, and how that stands. */
export const CallHead = observer(({ call, status }: { call: Call; status: string }) => (
  <View style={styles.head}>
    <CallAvatar call={call} size="extraLarge" style={styles.avatar} />
    <Text accessibilityRole="header" style={callStyles.name} numberOfLines={2}>
      {call.activeParticipantName}
    </Text>
    <Text style={callStyles.status}>{status}</Text>
  </View>
));

const styles = StyleSheet.create({
  head: { alignItems: 'center', paddingHorizontal: 24 },
  avatar: { marginBottom: 24 },
});
