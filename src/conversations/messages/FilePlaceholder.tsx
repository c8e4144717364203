import { StyleSheet, View } from 'react-native';
import { AckStatus } from '../../messaging/messages/ackStatus';
import { ProgressView } from '../../ui/images/ProgressView';
import { Palette } from '../../ui/tokens/Palette';

/** Stands for a file while it is on its way here, or goes up to the service once more. */
export function FilePlaceholder({ ack }: { ack: AckStatus }) {
  return (
    <View style={[styles.box, ack === AckStatus.RESEND && styles.undelivered]}>
      <ProgressView />
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    width: 48,
    height: 48,
    borderRadius: 6,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Palette.LightGrey,
  },
  undelivered: { backgroundColor: `${Palette.AlertRed}32` },
});
