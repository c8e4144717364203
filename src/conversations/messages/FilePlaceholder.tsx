import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { AckStatus } from '../../messaging/messages/ackStatus';
import { ProgressView } from '../../ui/images/ProgressView';
import { Palette } from '../../ui/tokens/Palette';
import type { FileMessageProps } from './FileMessage';

/** Shown until the file's address is loaded, and while the upload is retried. */
export function FilePlaceholder({ ack, fileReference, convId, csgId }: FileMessageProps) {
  const { id, url } = fileReference;
  // A file that is still being uploaded has a temporary id, which the service doesn't know.
  const isUnknown = !!id && !url && ack !== AckStatus.SENT && ack !== AckStatus.RESEND;

  useEffect(() => {
    if (!isUnknown) {
      return;
    }
    let isGone = false;
    untilAnswered(async () => isGone || fileReference.downloadFileData(convId, csgId));
    return () => {
      isGone = true;
    };
  }, [fileReference, convId, csgId, isUnknown]);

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
