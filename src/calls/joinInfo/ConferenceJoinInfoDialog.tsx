/*
 * Shows a bottom sheet with the number and PIN of a group's call. Becoming visible makes the
 * effect ask JoinInfoModel for the instructions, which fills the observed joinInfo and replaces
 * the progress view with the values. A load that yields a falsy result closes the sheet through
 * the latest onClose. Hiding the sheet or switching the group runs the effect's cleanup, which
 * makes the model ignore a response still on its way.
 */
import type { Id } from 'core-client';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { useIntl } from 'react-intl';
import { StyleSheet, Text, View } from 'react-native';
import { PlatformTouchable } from '../../ui/buttons/PlatformTouchable';
import { ModalDialog } from '../../ui/dialogs/ModalDialog';
import { icon_copy } from '../../ui/images/icons';
import { PictureView } from '../../ui/images/Picture';
import { ProgressView } from '../../ui/images/ProgressView';
import { Palette } from '../../ui/tokens/Palette';
import { Typography } from '../../ui/tokens/Typography';
import { JoinInfoModel } from './JoinInfoModel';
import { groupJoinInfoMessages } from './texts';

interface ConferenceJoinInfoDialogProps {
  conversationId: Id;
  visible?: boolean;
  onClose: () => void;
}

/** Shows how to dial into a group's call, and copies it to pass it on. */
export const ConferenceJoinInfoDialog = observer((props: ConferenceJoinInfoDialogProps) => {
  const { conversationId, visible = false, onClose } = props;
  const { formatMessage } = useIntl();
  // One model for the life of the component, so the counter that tells stale responses apart
  // survives closing and reopening.
  const [info] = useState(() => new JoinInfoModel());
  const close = useRef(onClose);
  // Renewed at each rendering, so a load that ends late calls the present onClose. It also keeps
  // onClose out of the effect's dependencies, where a new function would start the load over.
  close.current = onClose;

  useEffect(() => {
    if (visible) {
      // A load that was overtaken yields true, so its failure can't close a sheet that was opened
      // again.
      info.loadInstructions(conversationId).then((isOpen) => isOpen || close.current());
      return () => info.stopLoading();
    }
  }, [visible, conversationId, info]);

  const onCopyPress = () => {
    // Closing first doesn't disturb the copy: stopLoading() raises a counter and leaves joinInfo
    // set, which copy() relies on.
    onClose();
    info.copy();
  };

  return (
    <ModalDialog bottomSheet name="conference-join-call" visible={visible} onClose={onClose}>
      <Text accessibilityRole="header" style={styles.title} numberOfLines={1}>
        {formatMessage(groupJoinInfoMessages.title)}
      </Text>
      {info.loading || !info.joinInfo ? (
        <ProgressView style={styles.progress} />
      ) : (
        <>
          <View style={styles.values}>
            <Value
              label={formatMessage(groupJoinInfoMessages.callNumberLabel)}
              value={`(${info.joinInfo.countryCode}) ${info.joinInfo.displayNumber}`}
            />
            <Value label={formatMessage(groupJoinInfoMessages.pinLabel)} value={info.joinInfo.pin} />
          </View>
          <View style={styles.divider} />
          <PlatformTouchable onPress={onCopyPress}>
            <View style={styles.copy}>
              <PictureView src={icon_copy} />
              <Text style={Typography.Regular1}>{formatMessage(groupJoinInfoMessages.copy)}</Text>
            </View>
          </PlatformTouchable>
        </>
      )}
    </ModalDialog>
  );
});

/** The two stay on one line. */
const Value = ({ label, value }: { label: string; value: string }) => (
  <View style={styles.value}>
    <Text style={styles.label}>{label}</Text>
    <Text style={Typography.Regular1}>{value}</Text>
  </View>
);

/**
 * The values wrap, so the PIN moves to a second line when both don't fit side by side.
 */
const styles = StyleSheet.create({
  title: { ...Typography.Heading2, paddingHorizontal: 24 },
  progress: { marginVertical: 24 },
  values: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 16, rowGap: 4, padding: 24, paddingTop: 16 },
  value: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  label: { ...Typography.Regular2, color: Palette.DarkGrey },
  divider: { height: 1, backgroundColor: Palette.MidGrey },
  copy: { flexDirection: 'row', alignItems: 'center', gap: 16, paddingHorizontal: 24, paddingVertical: 16 },
});
