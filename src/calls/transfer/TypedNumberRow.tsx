/*
 * Draws the row for a typed number in one of two states, which isCompleteNumber decides. A
 * complete number is the row's main text. Before that, a prompt takes its place and the number
 * moves to the line below.
 */
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { isCompleteNumber } from '../../people/phones/phoneNumberHelpers';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { BottomSheetOption } from '../../ui/dialogs/BottomSheetOption';
import { icon_phone } from '../../ui/images/icons';
import { callTransferMessages } from './texts';

interface TypedNumberRowProps {
  number: string;
  checked: boolean;
  /**
   * Is called for an incomplete number too, so the caller has to ignore that press itself, as
   * TargetList does.
   */
  onPress: () => void;
}

/** Offers what is typed as the number that a call goes to, once it can be one. */
export function TypedNumberRow({ number, checked, onPress }: TypedNumberRowProps) {
  const { formatMessage } = useIntl();
  const isComplete = isCompleteNumber(number);
  return (
    <BottomSheetOption
      text={isComplete ? number : formatMessage(callTransferMessages.completeNumberToTransfer)}
      subText={isComplete ? '' : number}
      image={<IconAvatar size="small" randomColor={false} src={icon_phone} imageStyle={styles.phone} />}
      checked={checked}
      onPress={onPress}
    />
  );
}

const styles = StyleSheet.create({ phone: { width: 24, height: 24 } });
