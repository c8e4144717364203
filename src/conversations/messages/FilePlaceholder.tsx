import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { untilAnswered } from '../../app/connection/untilAnswered';
import { AckStatus } from '../../messaging/messages/ackStatus';
import { ProgressView } from '../../ui/images/ProgressView';
import { Palette } from '../../ui/tokens/Palette';
import type { FileMessageProps } from './FileMessage';

/** Stands for a file until it is known where that can be had, and while it goes up to the service once more. */
export function FilePlaceholder({ ack, fileReference, convId, csgId }: FileMessageProps) {
  const { id, url } = fileReference;
  // One that is still going up has an id of its own, which the service doesn't know.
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
