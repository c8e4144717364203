import { observer } from 'mobx-react-lite';
import { useIntl } from 'react-intl';
import { StyleSheet } from 'react-native';
import { callTransferMessages } from '../../calls/texts';
import { IconAvatar } from '../../ui/avatars/IconAvatar';
import { BottomSheetOption } from '../../ui/dialogs/BottomSheetOption';
import { icon_blue_mail, icon_phone } from '../../ui/images/icons';
import { Palette } from '../../ui/tokens/Palette';
import type { SelectPeopleModel } from './SelectPeopleModel';
import { selectPeopleMessages } from './texts';

/** Offers to invite whoever has the typed address or number, or to transfer the call there. */
export const TypedEntryRow = observer(({ selector }: { selector: SelectPeopleModel }) => {
  const { formatMessage } = useIntl();
  const { isNumberComplete, searchText } = selector;
  const { supportsTransfer } = selector.options;

  if (!selector.isNumeric) {
    return (
      <BottomSheetOption
        text={formatMessage(
          selector.isValidEmail ? selectPeopleMessages.email : selectPeopleMessages.completeEmailToInvite,
        )}
        subText={searchText}
        image={<IconAvatar size="small" randomColor={false} src={icon_blue_mail} imageStyle={styles.mail} />}
        onPress={selector.handleEmailSelection}
      />
    );
  }
  const { completeNumberToInvite, phoneNumber } = selectPeopleMessages;
  const invitation = formatMessage(isNumberComplete ? phoneNumber : completeNumberToInvite);
  const transfer = isNumberComplete
    ? searchText
    : formatMessage(callTransferMessages.completeNumberToTransfer);
  return (
    <BottomSheetOption
      text={supportsTransfer ? transfer : invitation}
      subText={supportsTransfer && isNumberComplete ? '' : searchText}
      image={<IconAvatar size="small" randomColor={false} src={icon_phone} imageStyle={styles.phone} />}
      checked={supportsTransfer ? selector.selectedPhoneNumber === searchText : undefined}
      onPress={selector.handlePhoneNumberSelection}
    />
  );
});

const styles = StyleSheet.create({
  mail: { width: 24, height: 18, tintColor: Palette.Accent },
  phone: { width: 24, height: 24, tintColor: Palette.DarkBlue },
});
